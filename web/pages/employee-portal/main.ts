import '#ui/theme/base.css';
import { createElement, render } from 'preact';
import { bootSession } from '#core/session/boot-session.ts';
import { installSession } from '#core/session/install-session.ts';
import { sendPortalToken } from '#shell/portal/portal-requests.ts';
import { startSurface } from '#shell/surface/start-surface.ts';
import { Portal } from './frame/portal.tsx';
import { viewAs, viewAsToken } from './session/arrival.ts';

async function start(): Promise<void> {
  // A tab with a token of its own needs nobody to be signed in on this device.
  if (viewAsToken) await installSession();
  else if (!(await bootSession(() => import('#shell/links/company-link.ts')))) return;
  render(createElement(Portal, {}), document.body.appendChild(document.createElement('div')));
}

if (viewAsToken) sendPortalToken(viewAs);
start().catch(reportError);
startSurface();
