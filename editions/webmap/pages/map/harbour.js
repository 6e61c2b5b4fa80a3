/*
 * Runs the map page: a painted town on a canvas, flags above it, a card for the chosen place and a
 * welcome. Touches, the wheel and flights change the shared view, which keepInside then bounds;
 * draw shows it and moves the marks along. The painting is kept in sheet between frames, and
 * setting that to null makes draw paint the town anew. The town and the label font are awaited
 * before the page speaks its first language. Messages go out through Lumavo.send and come in
 * through the functions set on Lumavo.
 */
import {languages, words, places} from './words.js';
import {drawTown, project, town} from './town.js';

document.body.innerHTML = `
  <main id="map"><canvas></canvas></main>
  <svg id="edge"><ellipse/></svg>
  <div id="marks"></div>
  <header><h1>Oldhaven</h1><p data-say="subtitle"></p></header>
  <nav></nav>
  <section id="card"></section>
  <section id="welcome" hidden></section>`;

const canvas = document.querySelector('#map canvas'), brush = canvas.getContext('2d', {alpha: false});
const marks = document.getElementById('marks'), card = document.getElementById('card'), welcome = document.getElementById('welcome');
/**
 * here stays null until the first position arrives, then holds longitude and latitude. drawing is
 * true while a frame is waiting.
 */
let language = document.documentElement.lang, chosen = places[0], here = null, sheet = null, drawing = false;

// What the middle of the screen shows, and how many pixels a metre takes.
const view = {x: 0, y: 0, zoom: 1};
/**
 * The sheet is 558 by 380 metres. The larger ratio fills the window both ways: 1116 by 570 pixels
 * give 2 and 1.5, so 2 is the least.
 */
const limits = () => ({least: Math.max(innerWidth / 558, innerHeight / 380), most: 9});

// --- Drawing: the town is painted once for each zoom, and only moved in between.
function draw() {
  drawing = false;
  const scale = devicePixelRatio;
  if (canvas.width !== Math.round(innerWidth * scale) || canvas.height !== Math.round(innerHeight * scale)) {
    [canvas.width, canvas.height] = [Math.round(innerWidth * scale), Math.round(innerHeight * scale)];
    sheet = null;
  }
  // Painted at no more than 7 pixels a metre to bound the canvas, about 3906 by 2660. Anything
  // closer is stretched: 18 wanted pixels give a ratio of 18 / 7.
  if (!sheet) sheet = drawTown(Math.min(view.zoom * scale, 7));
  const ratio = view.zoom * scale / sheet.scale;
  brush.setTransform(1, 0, 0, 1, 0, 0);
  brush.fillStyle = '#27628A';
  brush.fillRect(0, 0, canvas.width, canvas.height);
  // Works in device pixels and puts the sheet's corner where view.x and view.y land on the middle
  // of the canvas.
  brush.drawImage(sheet.canvas, canvas.width / 2 - (view.x - sheet.left) * view.zoom * scale, canvas.height / 2 - (view.y - sheet.top) * view.zoom * scale, sheet.canvas.width * ratio, sheet.canvas.height * ratio);
  if (here) drawWay(scale);
  for (const mark of marks.children) place(mark, mark.at);
}

function drawWay(scale) {
  const from = onScreen(here), to = onScreen(chosen.at);
  brush.setTransform(scale, 0, 0, scale, 0, 0);
  brush.strokeStyle = '#E4572E';
  brush.lineWidth = 5;
  brush.lineCap = 'round';
  // Dashes of no length with round caps come out as dots, 11 pixels apart.
  brush.setLineDash([0, 11]);
  brush.beginPath();
  brush.moveTo(...from);
  brush.quadraticCurveTo((from[0] + to[0]) / 2, (from[1] + to[1]) / 2 + 24, ...to);
  brush.stroke();
  brush.setLineDash([]);
}

/**
 * Many events within one frame lead to one drawing; draw lowers the flag as it starts.
 */
const refresh = () => { if (!drawing) { drawing = true; requestAnimationFrame(draw); } };

function onScreen([longitude, latitude]) {
  const [x, y] = project(longitude, latitude);
  return [innerWidth / 2 + (x - view.x) * view.zoom, innerHeight / 2 + (y - view.y) * view.zoom];
}

function place(mark, at) {
  const [x, y] = onScreen(at);
  mark.style.transform = `translate(${x.toFixed(1)}px, ${y.toFixed(1)}px)`;
}

/**
 * Zoom comes first, because half the visible width and height depend on it. With at least the
 * least zoom the window never outgrows the sheet, so the lower bound can't pass the upper one.
 */
function keepInside() {
  const {least, most} = limits(), edge = town.edge;
  view.zoom = Math.min(most, Math.max(least, view.zoom));
  const halfWidth = innerWidth / 2 / view.zoom, halfHeight = innerHeight / 2 / view.zoom;
  view.x = Math.min(edge.right - halfWidth, Math.max(edge.left + halfWidth, view.x));
  view.y = Math.min(edge.bottom - halfHeight, Math.max(edge.top + halfHeight, view.y));
}

// --- Moving
let flight = 0;
/**
 * Each flight takes a new number, and a step with an old number stops. A later flight or a touch
 * thus ends this one. The easing is quick at first: half the time covers 0.875 of the way.
 */
function fly(longitude, latitude, zoom = Math.max(view.zoom, 2.6), seconds = 0.8) {
  const [x, y] = project(longitude, latitude), from = {...view}, began = performance.now(), number = ++flight;
  // On an upright screen the view aims 90 pixels below the place, so the place itself ends above
  // the middle.
  const aside = innerWidth > innerHeight ? [0, 0] : [0, 90 / zoom];
  const step = now => {
    if (number !== flight) return;
    const part = Math.min(1, (now - began) / 1000 / seconds), eased = 1 - (1 - part) ** 3;
    Object.assign(view, {x: from.x + (x + aside[0] - from.x) * eased, y: from.y + (y + aside[1] - from.y) * eased, zoom: from.zoom + (zoom - from.zoom) * eased});
    keepInside();
    draw();
    if (part < 1) requestAnimationFrame(step);
    else sharpen();
  };
  requestAnimationFrame(step);
}

let rest = 0;
/**
 * Every call starts the wait again, so the costly repainting comes 140 milliseconds after the last
 * zooming. Until then draw stretches the old sheet.
 */
function sharpen() {
  clearTimeout(rest);
  rest = setTimeout(() => { if (sheet && Math.abs(sheet.scale - Math.min(view.zoom * devicePixelRatio, 7)) > 0.02) { sheet = null; refresh(); } }, 140);
}

let touches = [];
const middle = list => [list.reduce((sum, touch) => sum + touch.clientX, 0) / list.length, list.reduce((sum, touch) => sum + touch.clientY, 0) / list.length];
const spread = list => list.length < 2 ? 0 : Math.hypot(list[0].clientX - list[1].clientX, list[0].clientY - list[1].clientY);
const take = event => { flight++; touches = [...event.touches]; };
canvas.addEventListener('touchstart', take);
canvas.addEventListener('touchend', event => { take(event); sharpen(); });
canvas.addEventListener('touchmove', event => {
  const now = [...event.touches];
  // When a finger comes or goes the middle jumps, so such a move is just remembered and doesn't
  // shift the map.
  if (now.length === touches.length) {
    const [x, y] = middle(now), [beforeX, beforeY] = middle(touches);
    view.x -= (x - beforeX) / view.zoom;
    view.y -= (y - beforeY) / view.zoom;
    if (now.length > 1) zoomAt(x, y, spread(now) / spread(touches));
    keepInside();
    refresh();
  }
  touches = now;
});
// The exponential makes equal turns cancel out: -100 gives 1.22, +100 gives 0.82.
addEventListener('wheel', event => { zoomAt(event.clientX, event.clientY, Math.exp(-event.deltaY / 500)); keepInside(); refresh(); sharpen(); });

/**
 * Keeps the spot under x and y still. For 200 pixels right of the middle, zoom 2 to 4 moves the
 * view 50 metres right: the spot was 100 metres off and is now 50. The bounded zoom is used, so
 * nothing slides at the limits.
 */
function zoomAt(x, y, factor) {
  const {least, most} = limits(), zoom = Math.min(most, Math.max(least, view.zoom * factor));
  view.x += (x - innerWidth / 2) * (1 / view.zoom - 1 / zoom);
  view.y += (y - innerHeight / 2) * (1 / view.zoom - 1 / zoom);
  view.zoom = zoom;
}

// --- Words and places
function distance([longitude, latitude]) {
  const metres = 111195;
  // Degrees of longitude shrink with the cosine of the latitude, here to about 0.58. Needs here to
  // be set.
  return Math.hypot((here[0] - longitude) * metres * Math.cos(latitude * Math.PI / 180), (here[1] - latitude) * metres);
}

function showCard() {
  const [title, text, action] = chosen.words[language], say = words[language];
  // Rounded to tens, so 14 metres become 10 and count as near, while 16 become 20 and are shown.
  const number = places.indexOf(chosen) + 1, metres = here ? Math.round(distance(chosen.at) / 10) * 10 : NaN;
  const away = !here ? `${number} / ${places.length}` : `${number} · ${metres < 15 ? say.near : `${metres} ${say.metres}`}`;
  card.innerHTML = `<img src="../${chosen.picture}" alt=""><div><small>${away}</small><h2>${title}</h2><p>${text}</p><button class="go">${action}</button></div>`;
  card.querySelector('button').onclick = () => Lumavo.send('load-station', {id: chosen.id});
  for (const mark of marks.querySelectorAll('.flag')) mark.classList.toggle('on', mark.place === chosen);
}

function speak(code) {
  language = code;
  document.documentElement.lang = code;
  document.documentElement.dir = code === 'ar' ? 'rtl' : 'ltr';
  document.querySelectorAll('[data-say]').forEach(node => { node.textContent = words[code][node.dataset.say]; });
  if (!welcome.hidden) greet();
  document.querySelectorAll('nav button').forEach(button => button.classList.toggle('on', button.value === code));
  town.names = words[code];
  // The names are painted into the sheet, so another language needs a new one.
  sheet = null;
  showCard();
  refresh();
}

for (const [code, name] of Object.entries(languages)) {
  const button = Object.assign(document.createElement('button'), {value: code, textContent: name});
  button.onclick = () => { speak(code); Lumavo.send('set-locale', {locale: code}); };
  document.querySelector('nav').append(button);
}
places.forEach((entry, number) => {
  // draw reads at to move the flag, and showCard compares place to light up the chosen one.
  const flag = Object.assign(document.createElement('button'), {className: 'flag', innerHTML: `<i></i><b>${number + 1}</b>`, place: entry, at: entry.at});
  flag.onclick = () => { chosen = entry; showCard(); fly(...entry.at); };
  marks.append(flag);
});

// --- The guide
Lumavo.FlyMapTo = ([longitude, latitude]) => fly(longitude, latitude, 4);
Lumavo.SetLocale = code => { if (words[code]) speak(code); };
Lumavo.ContentIsLoaded = () => {};
// An answer that comes within 250 milliseconds stops the greeting before it shows; without an
// answer the greeting appears by itself.
Lumavo.SetAppState = ({showOnboarding}) => { clearTimeout(greeting); welcome.hidden = !showOnboarding; };

const greet = () => {
  welcome.innerHTML = `<div><h1>Oldhaven</h1><p>${words[language].welcome}</p><button class="go">${words[language].begin}</button></div>`;
  welcome.querySelector('button').onclick = () => { welcome.hidden = true; Lumavo.send('welcomed', {allow: 'location'}); };
  welcome.hidden = false;
};
const greeting = setTimeout(greet, 250);
Lumavo.send('request-app-state');
Lumavo.send('toggle-clickthrough', {value: 'true'});

// It comes as soon as the visitor allows it.
navigator.geolocation.watchPosition(({coords}) => {
  // Must stand first, since the next line writes the position to the first child; otherwise a flag
  // would be moved to the visitor.
  if (!here) marks.prepend(Object.assign(document.createElement('div'), {innerHTML: '<div class="here"></div>'}));
  here = marks.firstChild.at = [coords.longitude, coords.latitude];
  showCard();
  refresh();
}, () => {}, {enableHighAccuracy: true});

addEventListener('resize', () => { keepInside(); refresh(); });
// Text on a canvas doesn't change when its font arrives later, so the labels would keep a
// substitute font until the next repainting.
await Promise.all([town.load(), document.fonts.load('700 20px Fraunces')]);
const [x, y] = innerWidth > innerHeight ? project(10.9565, 54.6114) : project(10.9553, 54.6113);
// A little above the least zoom, which leaves some room to drag in both directions.
Object.assign(view, {x, y, zoom: limits().least * 1.12});
keepInside();
speak(language);
document.documentElement.classList.add('ready');
