import { lang } from '#core/language.ts';
import styles from './print-button.css?inline';

/** Printed pages run no script, so the page that opened one gives it its Print button. */
export function addPrintButton(target: Window): void {
  const page = target.document;
  const button = page.createElement('button');
  button.className = 'vexla-print-button';
  button.textContent = lang('Print / Save PDF', 'Chapisha / Hifadhi PDF');
  button.addEventListener('click', () => target.print());
  page.head.append(Object.assign(page.createElement('style'), { textContent: styles }));
  page.body.append(button);
}
