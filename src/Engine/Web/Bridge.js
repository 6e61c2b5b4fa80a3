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

  // Links may open a window, which the guide hands to the desktop; scripts may not.
  window.open = () => null;
  addEventListener('click', click => click.target.closest?.('a[target]')?.removeAttribute('target'), true);
})();
