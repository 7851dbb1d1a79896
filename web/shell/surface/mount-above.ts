import { type ComponentChild, render } from 'preact';

/** Draws something that stays usable over any open dialog. */
export function mountAbove(content: ComponentChild): HTMLElement {
  const host = document.createElement('div');
  host.toggleAttribute('data-above-overlays');
  render(content, document.body.appendChild(host));
  return host;
}
