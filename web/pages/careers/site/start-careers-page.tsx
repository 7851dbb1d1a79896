import '#ui/theme/base.css';
import { render, type ComponentType } from 'preact';

/** Unlike the other public pages, the careers site never loads or touches a session. */
export function startCareersPage(Page: ComponentType): void {
  render(<Page />, document.body.appendChild(document.createElement('div')));
  addEventListener('load', async () => {
    Object.assign(globalThis, { VexlaCareers: await import('./published.ts') });
  });
}
