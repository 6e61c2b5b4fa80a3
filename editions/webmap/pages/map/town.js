// Paints the town from above the sea: the plan is turned a little, flattened, and its houses stand up.
const origin = [10.956, 54.612], metres = 111195, narrow = Math.cos(origin[1] * Math.PI / 180);
/**
 * Turned by 0.2 radians, about 11 degrees. Depth shrinks to 0.68, and a metre of height goes 0.82
 * up the sheet.
 */
const turn = 0.2, flat = 0.68, rise = 0.82;
const roofs = {red: ['#D9532C', '#B9411F'], slate: ['#5F7F99', '#496580']};

export const town = {
  names: {}, edge: {left: -300, right: 258, top: -190, bottom: 190}, features: [],
  // Until this has finished there are no features, and drawTown would paint bare ground, boats and
  // labels.
  async load() { this.features = (await (await fetch('/map.geojson')).json()).features; },
};

/**
 * x runs east and z north, which is subtracted because the sheet counts downwards. A point 100
 * metres north lands at about 19.9, -66.6.
 */
const flatten = (x, z) => [x * Math.cos(turn) + z * Math.sin(turn), (x * Math.sin(turn) - z * Math.cos(turn)) * flat];

/** Metres on the sheet, right and down. */
export const project = (longitude, latitude) => flatten((longitude - origin[0]) * metres * narrow, (latitude - origin[1]) * metres);

/**
 * Takes the outer ring of a polygon, without its holes, or the points of a line.
 */
const outline = feature => (feature.geometry.type === 'Polygon' ? feature.geometry.coordinates[0] : feature.geometry.coordinates).map(point => project(...point));
const between = (a, b, part = 0.5) => [a[0] + (b[0] - a[0]) * part, a[1] + (b[1] - a[1]) * part];
const up = ([x, y], height) => [x, y - height * rise];

/** The whole town at so many pixels a metre. */
export function drawTown(scale) {
  const {left, right, top, bottom} = town.edge;
  const canvas = document.createElement('canvas'), pen = canvas.getContext('2d', {alpha: false});
  [canvas.width, canvas.height] = [Math.ceil((right - left) * scale), Math.ceil((bottom - top) * scale)];
  // From here on the pen works in metres of the sheet, with left and top at the first pixel.
  pen.setTransform(scale, 0, 0, scale, -left * scale, -top * scale);
  pen.lineJoin = pen.lineCap = 'round';

  const shape = (points, fill, line, width = 1) => {
    pen.beginPath();
    // The first lineTo on an empty path just sets the start, so no moveTo is needed.
    points.forEach(point => pen.lineTo(...point));
    if (fill) { pen.closePath(); pen.fillStyle = fill; pen.fill(); }
    if (line) { pen.strokeStyle = line; pen.lineWidth = width; pen.stroke(); }
  };
  const of = (...kinds) => town.features.filter(feature => kinds.includes(feature.properties.kind));

  pen.fillStyle = '#F3DDAE';
  pen.fillRect(left, top, right - left, bottom - top);
  // The order is the layering: later kinds cover earlier ones, so streets lie over blocks and
  // squares over streets.
  of('green').forEach(feature => shape(outline(feature), '#A9C77F'));
  of('contour').forEach(feature => shape(outline(feature), '#B9D08C40'));
  of('block').forEach(feature => shape(outline(feature), '#E8C98F'));
  of('street').forEach(feature => shape(outline(feature), null, '#FBEFD0', feature.properties.width * 0.85));
  of('path', 'steps').forEach(feature => shape(outline(feature), null, '#FBEFD0', 2));
  of('square').forEach(feature => shape(outline(feature), '#FBEFD0'));
  // The plan's water ends somewhere; the sea goes on.
  of('water').forEach(feature => { shape(outline(feature), '#27628A', '#8DBBD0', 3.2); for (const away of [0, 40, 80, 120]) shape(outline(feature).map(([x, y]) => [x, y + away]), '#27628A'); });
  // After the water, or it would cover them, and before the quays, which hide waves at the edge.
  waves(pen, of('water').map(outline));
  of('quay').forEach(feature => shape(outline(feature), '#FBEFD0'));
  // The same shape 2 metres lower and darker shows as the side of the planks.
  of('mole', 'jetty').forEach(feature => { const points = outline(feature); shape(points.map(([x, y]) => [x, y + 2]), '#8A6A44'); shape(points, '#E3C48C'); });

  const standing = [...of('building'), ...of('tree')].map(feature => {
    // A ring repeats its first point at the end. Left in, it would count twice in the depth, and a
    // house with four corners would have five and lose its ridge.
    const points = feature.geometry.type === 'Point' ? [project(...feature.geometry.coordinates)] : outline(feature).slice(0, -1);
    return {feature: feature.properties, points, depth: points.reduce((sum, point) => sum + point[1], 0) / points.length};
  }).sort((one, other) => one.depth - other.depth);
  for (const {feature, points} of standing) feature.kind === 'tree' ? tree(pen, points[0], feature.height) : house(shape, pen, points, feature);

  boat(pen, project(10.95555, 54.61022), 1.5, ['#FFF8E6', '#D9532C', '#FFF8E6']);
  boat(pen, project(10.9576, 54.6104), 0.5, ['#D9532C']);
  boat(pen, project(10.9588, 54.6099), 0.55, ['#FFCB3D']);
  boat(pen, project(10.9531, 54.6102), 0.5, ['#FFF8E6']);
  for (const [name, longitude, latitude] of [['market', 10.95535, 54.61168], ['church', 10.95405, 54.61232], ['light', 10.95915, 54.6123], ['quay', 10.9537, 54.6109]]) label(pen, town.names[name], project(longitude, latitude));
  return {canvas, scale, left, top};
}

function house(shape, pen, ground, {height, roof, ridge, tiles = 'red', wall = '#F4E6C8'}) {
  // Splits the height into walls and roof: 10 metres give 6.2 and 4.2. A spire has 8.6 of wall and
  // a fixed 13 on top.
  const tall = roof === 'lantern' || roof === 'spire' ? height * 0.86 : height * 0.62, crown = roof === 'spire' ? 13 : roof === 'lantern' ? 4 : height * 0.42;
  const eaves = ground.map(point => up(point, tall)), [light, dark] = roofs[tiles] ?? roofs.red;
  const sunny = '#FFF4D9', middle = ground.reduce((sum, point) => [sum[0] + point[0] / ground.length, sum[1] + point[1] / ground.length], [0, 0]);
  shape(ground.map(([x, y]) => [x + 2.2, y + 1.4]), '#1B2B4526');

  // Walls that face the sea, with their windows.
  ground.forEach((a, i) => {
    const j = (i + 1) % ground.length, b = ground[j];
    // A wall with both ends above the middle of the house faces away and would be hidden.
    if (Math.max(a[1], b[1]) < middle[1]) return;
    // Compares the two directions, so walls sloping down to the right are sunny whichever end
    // comes first.
    shape([a, b, eaves[j], eaves[i]], a[0] < b[0] === a[1] < b[1] ? sunny : wall);
    // About one window for 3.2 metres: a wall of 10 gets three. Very short and very long walls
    // stay blank.
    const rooms = Math.round(Math.hypot(b[0] - a[0], b[1] - a[1]) / 3.2);
    if (roof === 'lantern' || rooms < 2 || rooms > 12) return;
    pen.fillStyle = '#5F7F99';
    // Walls 6.2 high get two rows, at 1.9 and 4.5 above the ground.
    for (let floor = 0; floor < Math.floor(tall / 2.6); floor++)
      for (let room = 0; room < rooms; room++) {
        const [x, y] = up(between(a, b, (room + 0.5) / rooms), floor * 2.6 + 1.9);
        pen.fillRect(x - 0.4, y - 0.65, 0.8, 1.15);
      }
  });

  // A ridge needs four corners; other shapes, spires and lanterns get triangles that meet in a
  // tip.
  if (ground.length !== 4 || roof === 'spire' || roof === 'lantern') {
    const tip = up(middle, tall + crown);
    eaves.forEach((a, i) => shape([a, eaves[(i + 1) % eaves.length], tip], i % 2 ? light : dark));
    return;
  }
  let [a, b, c, d] = eaves;
  // Dividing by flat undoes the flattening, or walls running into the depth would seem too short.
  const long = Math.hypot(a[0] - b[0], (a[1] - b[1]) / flat) >= Math.hypot(b[0] - c[0], (b[1] - c[1]) / flat);
  // The ridge runs alongside a and b. Renaming the corners by one turns it to the other pair:
  // always for across, and for long when a to b is the shorter side.
  if (ridge === 'across' || ridge === 'long' && !long) [a, b, c, d] = [b, c, d, a];
  // A hip roof's ridge runs from 0.28 to 0.72 of the length, so its ends slope; otherwise it
  // reaches both gables.
  const inset = roof === 'hip' ? 0.28 : 0;
  const one = up(between(between(d, a), between(b, c), inset), crown), two = up(between(between(d, a), between(b, c), 1 - inset), crown);
  const sides = [{points: [a, b, two, one], fill: light}, {points: [c, d, one, two], fill: dark}, {points: [b, c, two], fill: inset ? dark : sunny}, {points: [d, a, one], fill: inset ? light : wall}];
  // Sides with the higher eaves on the sheet come first, so the near slopes cover the far ones.
  // The thin line in the same colour closes the seams.
  sides.sort((p, q) => (p.points[0][1] + p.points[1][1]) - (q.points[0][1] + q.points[1][1])).forEach(side => shape(side.points, side.fill, side.fill, 0.15));
}

function tree(pen, [x, y], height) {
  const size = height * 0.3;
  // Seven radians are more than a full turn, so the round shapes close.
  pen.fillStyle = '#1B2B4522'; pen.beginPath(); pen.ellipse(x + 1, y + 0.6, size, size * 0.5, 0, 0, 7); pen.fill();
  pen.fillStyle = '#7A5A3A'; pen.fillRect(x - 0.3, y - size, 0.6, size);
  pen.fillStyle = '#4F8A5B'; pen.beginPath(); pen.arc(x, y - size * 1.5, size, 0, 7); pen.fill();
  pen.fillStyle = '#6BA56B'; pen.beginPath(); pen.arc(x - size * 0.25, y - size * 1.75, size * 0.6, 0, 7); pen.fill();
}

function waves(pen, waters) {
  pen.save();
  pen.beginPath();
  for (const water of waters) { water.forEach((point, i) => i ? pen.lineTo(...point) : pen.moveTo(...point)); pen.closePath(); }
  // All waters must be in one path before this, because a second clip would keep just what both
  // share. The restore at the end lifts it.
  pen.clip();
  pen.strokeStyle = '#5D93B3';
  pen.lineWidth = 0.5;
  for (let i = 0; i < 260; i++) {
    // Scattered without chance, so the waves stay put at each repainting: number 7 has x at -300 +
    // 61.1.
    const x = town.edge.left + (i * 97.3) % 620, y = town.edge.top + (i * 61.7) % 380;
    pen.beginPath();
    pen.moveTo(x, y);
    pen.quadraticCurveTo(x + 2, y - 1.6, x + 4, y);
    pen.quadraticCurveTo(x + 6, y - 1.6, x + 8, y);
    pen.stroke();
  }
  pen.restore();
}

function boat(pen, [x, y], size, sails) {
  pen.save();
  pen.translate(x, y);
  pen.scale(size, size);
  pen.fillStyle = '#1B2B4530'; pen.beginPath(); pen.ellipse(1, 3.4, 15, 2.4, 0, 0, 7); pen.fill();
  sails.forEach((colour, i) => {
    // Centres the masts: three stand at -8.5, 0 and 8.5, a single one at 0.
    const at = (i - (sails.length - 1) / 2) * 8.5;
    pen.fillStyle = '#1B2B45'; pen.fillRect(at - 0.3, -19, 0.6, 19);
    pen.fillStyle = colour;
    // With several masts each carries three sails, smaller towards the top; a lone mast has one
    // tall sail on its right.
    for (const [low, high, wide] of sails.length > 1 ? [[-4, -10, 3.9], [-10.6, -14.6, 3.1], [-15, -18, 2.2]] : [[-2, -17, 6]]) {
      pen.beginPath();
      pen.moveTo(at + 0.5 - (sails.length > 1 ? wide : 0), high);
      pen.quadraticCurveTo(at + wide * 1.15, (low + high) / 2, at + wide, low);
      pen.lineTo(at + 0.5 - (sails.length > 1 ? wide : 0), low);
      pen.fill();
    }
  });
  pen.fillStyle = '#1B2B45';
  pen.beginPath(); pen.moveTo(-14, -2.4); pen.lineTo(15, -3); pen.quadraticCurveTo(13, 3.4, 8, 3.6); pen.lineTo(-9, 3.6); pen.quadraticCurveTo(-13, 2, -14, -2.4); pen.fill();
  pen.fillStyle = '#E0A93A'; pen.fillRect(-12.6, -1, 25.6, 0.7);
  pen.restore();
}

function label(pen, text, [x, y]) {
  if (!text) return;
  pen.font = '700 7.4px Fraunces, Arabic, serif';
  pen.textAlign = 'center';
  pen.lineWidth = 2;
  pen.strokeStyle = '#FFF8E6D9';
  // The outline goes first, or its inner half would cover the letters.
  pen.strokeText(text, x, y);
  pen.fillStyle = '#1B2B45';
  pen.fillText(text, x, y);
}
