// Only the words differ between the languages.
const words = document.querySelector('div');
words.insertAdjacentHTML('beforebegin', '<img src="broadsheet.jpg" alt="">');
words.insertAdjacentHTML('afterend', `<div class="facts"><span>${sign('clock')}<b id="time"></b></span><span>${sign('star', 'star')}<b id="stars"></b></span></div><canvas id="paper"></canvas>`);

// The guide says in the address how long the hunt took, in seconds, and how many stars were found.
const said = new URLSearchParams(location.search);
/**
 * Takes a decimal comma as well as a point and drops the fraction: 83,7 becomes 83, shown below as
 * 1:23.
 */
const seconds = Math.floor(parseFloat((said.get('time') || '0').replace(',', '.')));
document.getElementById('time').textContent = `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
document.getElementById('stars').textContent = said.get('special') || '0';

// Scraps of paper come down once, then the page rests.
const paper = document.getElementById('paper'), brush = paper.getContext('2d');
const colours = ['#C8431F', '#0E6F73', '#F2B632', '#8FB9D6', '#FFFFFF'];
/**
 * Places and speeds are parts of the window, so they fit any size. Scraps start 0.1 to 0.8 of a
 * height above the top, and the slowest needs about five seconds to leave.
 */
const scraps = Array.from({length: 90}, (_, i) => ({
  x: Math.random(), y: -0.1 - Math.random() * 0.7, fall: 0.35 + Math.random() * 0.3, sway: Math.random() * 6, size: 6 + Math.random() * 8, colour: colours[i % colours.length],
}));
const began = performance.now();

function draw(now) {
  const time = (now - began) / 1000, width = innerWidth, height = innerHeight;
  // Setting a canvas size wipes it and resets the brush, so this waits for a changed width.
  if (paper.width !== width * devicePixelRatio) [paper.width, paper.height] = [width * devicePixelRatio, height * devicePixelRatio];
  brush.setTransform(devicePixelRatio, 0, 0, devicePixelRatio, 0, 0);
  brush.clearRect(0, 0, width, height);
  let falling = false;
  for (const scrap of scraps) {
    const y = (scrap.y + scrap.fall * time) * height;
    // Twenty pixels clear the largest scrap, 14 wide. Once all are past, falling stays false and
    // no further frame is asked for.
    if (y > height + 20) continue;
    falling = true;
    brush.save();
    brush.translate(scrap.x * width + Math.sin(time * 2 + scrap.sway) * 24, y);
    brush.rotate(time * 2 + scrap.sway);
    // The height swings between 1 and -1, so the flat scrap seems to tumble.
    brush.scale(1, Math.cos(time * 5 + scrap.sway));
    brush.fillStyle = scrap.colour;
    brush.fillRect(-scrap.size / 2, -scrap.size / 3, scrap.size, scrap.size * 0.66);
    brush.restore();
  }
  if (falling) requestAnimationFrame(draw);
}
requestAnimationFrame(draw);
