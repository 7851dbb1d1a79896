import { type ComponentType, render } from 'preact';
import { installSession } from '#core/session/install-session.ts';
import { publishNamespacesSoon } from './namespaces/publish-soon.ts';
import { startSurface } from './surface/start-surface.ts';
import '#ui/theme/base.css';

interface PublicPageOptions {
  /** Runs once a stored session is in place. The page is drawn when it has finished. */
  beforeShowing?: () => unknown;
}

/**
 * Starts a page that needs no session. It draws its own frame: `AuthFrame` for a way in, `SiteFrame`
 * for a page of the public site, or none.
 */
export function startPublicPage(Page: ComponentType, { beforeShowing }: PublicPageOptions = {}): void {
  async function start() {
    await installSession();
    await beforeShowing?.();
    render(<Page />, document.body.appendChild(document.createElement('div')));
    publishNamespacesSoon();
  }
  start().catch(reportError);
  startSurface();
}
