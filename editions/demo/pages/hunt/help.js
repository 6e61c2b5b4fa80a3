// The torn picture above the words, and a sign before each line. Only the words differ between the languages.
const edge = 'M-90 75L-54 74L-27 75L-12 73L-13 65L-19 60L-23 53L-22 45L-16 40L-6 38L6 38L16 40L22 45L23 53L19 60L13 65L12 73L27 75L54 74L90 75L91 49L90 25L92 12L100 13L105 19L112 23L120 22L125 16L127 6L127 -6L125 -16L120 -22L112 -23L105 -19L100 -13L92 -12L90 -25L91 -49L90 -75L54 -76L27 -75L12 -77L13 -85L19 -90L23 -97L22 -105L16 -110L6 -112L-6 -112L-16 -110L-22 -105L-23 -97L-19 -90L-13 -85L-12 -77L-27 -75L-54 -76L-90 -75L-89 -49L-90 -25L-88 -12L-80 -13L-75 -19L-68 -23L-60 -22L-55 -16L-53 -6L-53 6L-55 16L-60 22L-68 23L-75 19L-80 13L-88 12L-90 25L-89 49Z';

// Where each scrap lies, how it is turned, and which part of the picture it shows.
const scraps = [
  [250, 178, -14, -560, -250],
  [385, 232, 9, -380, -430],
  [520, 160, -5, -250, -170],
  [640, 236, 16, -520, -420],
  [140, 240, 22, -260, -380],
];
const drawn = scraps.map(([x, y, turn, left, top], number) => `<g transform="translate(${x} ${y}) rotate(${turn}) scale(.72)"><g class="scrap" style="--late:${(number * 0.14).toFixed(2)}s"><path d="${edge}" fill="#fff" stroke="#fff" stroke-width="14" stroke-linejoin="round" filter="drop-shadow(0 10px 8px #16232E33)"/><image href="broadsheet.jpg" x="${left}" y="${top}" width="800" clip-path="url(#piece)" style="transform-box:fill-box"/></g></g>`);
document.querySelector('.words').insertAdjacentHTML('beforebegin', `<div class="stage" dir="ltr"><svg viewBox="0 0 780 340" preserveAspectRatio="xMidYMid slice" aria-hidden="true"><defs><clipPath id="piece"><path d="${edge}"/></clipPath></defs>${drawn.join('')}</svg></div>`);
document.querySelectorAll('li').forEach((line, number) => line.insertAdjacentHTML('afterbegin', sign(['piece', 'light', 'star'][number])));
