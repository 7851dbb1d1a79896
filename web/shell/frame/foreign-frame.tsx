import { render } from 'preact';
import { lang } from '#core/language.ts';

/** Stands in place of a page that another site shows in a frame. */
export function showWayOut(): void {
  const text = lang('Open this page in a window of its own', 'Fungua ukurasa huu kwenye dirisha lake');
  render(
    <a href={location.href} target="_blank" rel="noopener">
      {text}
    </a>,
    document.body,
  );
}
