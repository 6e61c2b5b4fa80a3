// What every page finds when it begins: Lumavo.send(name, values) speaks to the guide, which answers by calling functions
// that the page has put on Lumavo.
(() => {
  if (window.Lumavo) return;
  const tell = (name, values) => { fetch('/.lumavo/' + name, {method: 'POST', body: JSON.stringify(values ?? {})}).catch(() => {}); };
  window.Lumavo = {send: (name, values) => tell('message', {name: String(name), values: values ?? {}})};

  const silent = ['button', 'checkbox', 'color', 'file', 'image', 'radio', 'range', 'reset', 'submit'];
  const takesText = at => !!at && (at.isContentEditable || at.localName === 'textarea' || at.localName === 'input' && !silent.includes(at.type));
  const tellTyping = () => tell('typing', {on: takesText(document.activeElement)});
  addEventListener('focusin', tellTyping);
  addEventListener('focusout', () => setTimeout(tellTyping));

  // Who asks for the position before the visitor has answered gets it as soon as that is allowed; who was refused, once more then.
  const place = window.Geolocation?.prototype;
  if (place && navigator.permissions) {
    const {getCurrentPosition, watchPosition, clearWatch} = place, watches = new Map();
    // Asks at each of the visitor's answers, until that has been enough.
    const follow = ask => navigator.permissions.query({name: 'geolocation'}).then(right => {
      const hear = () => { if (right.state !== 'prompt' && ask(right.state === 'granted')) right.removeEventListener('change', hear); };
      right.addEventListener('change', hear);
      hear();
    });
    place.getCurrentPosition = function (...asked) {
      follow(isAllowed => { getCurrentPosition.apply(this, asked); return isAllowed; });
    };
    place.watchPosition = function (...asked) {
      const id = watches.size + 1;
      watches.set(id, 0);
      follow(() => {
        if (watches.get(id) === null) return true;
        clearWatch.call(this, watches.get(id));
        watches.set(id, watchPosition.apply(this, asked));
      });
      return id;
    };
    place.clearWatch = function (id) {
      clearWatch.call(this, watches.get(id) ?? 0);
      watches.set(id, null);
    };
  }

  // Links may open a window, which the guide hands to the desktop; scripts may not.
  window.open = () => null;
  addEventListener('click', click => click.target.closest?.('a[target]')?.removeAttribute('target'), true);
})();
