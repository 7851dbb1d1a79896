import { type ComponentType, render } from 'preact';
import { installSession } from '#core/session/install-session.ts';
import { withholdSessionToken } from '#core/session/session-check.ts';
import { publishNamespacesSoon } from './namespaces/publish-soon.ts';
import { startSurface } from './surface/start-surface.ts';
import '#ui/theme/base.css';

interface PublicPageOptions {
  /** Runs once a stored session is in place. The page is drawn when it has finished. */
  beforeShowing?: () => unknown;
  /** Only for the kit's showcase, whose widgets read the signed-in member's data. */
  asMember?: boolean;
}

/**
 * Starts a page that needs no session, and sends no member's token. It draws its own frame: `AuthFrame` for a way in, `SiteFrame`
 * for a page of the public site, or none.
 */
export function startPublicPage(Page: ComponentType, { beforeShowing, asMember }: PublicPageOptions = {}): void {
  if (!asMember) withholdSessionToken();

  async function start() {
    await installSession();
    await beforeShowing?.();
    render(<Page />, document.body.appendChild(document.createElement('div')));
    publishNamespacesSoon();
  }
  start().catch(reportError);
  startSurface();
}
