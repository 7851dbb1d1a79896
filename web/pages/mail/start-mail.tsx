/*
 * Starts the Mail page: prepares the document, joins the app shell where there is one, resumes a
 * kept session and then renders either the app or the sign-in card. The order matters, because the
 * shell may supply the token that `resumeSession` looks for. `isInApp` decides between the two
 * views, and the page switches when it changes.
 */
import { render } from 'preact';
import { withholdSessionToken } from '#core/session/session-check.ts';
import { holdInstallPrompt } from '#core/web-app/install-prompt.ts';
import { ensureAppleMeta } from '#core/web-app/product-brand.ts';
import { whenIdle } from '#shell/on-demand.ts';
import { LazyView } from '#shell/portal/lazy-view.tsx';
import { followSafeArea, followTheme, guardServerLinks } from './frame/page-setup.ts';
import { setError } from './session/banner.ts';
import { isSessionError, loadAccount } from './session/mail-call.ts';
import { endMailSession, followOtherTabs, isInApp, mailToken } from './session/mail-session.ts';
import { isInShell } from './shell/mail-shell.ts';
import { SignInCard } from './sign-in/sign-in-card.tsx';
import '#ui/theme/base.css';

const loadApp = () => import('./frame/mail-app.tsx');

const MailPage = () => (isInApp.value ? <LazyView load={loadApp} /> : <SignInCard />);

/** A passing failure keeps the token, so that the next start resumes the session. */
async function resumeSession(): Promise<void> {
  if (!mailToken.peek()) return;
  // The app downloads while the account is being checked. A failure is dropped here, since
  // `LazyView` calls the loader itself.
  loadApp().catch(() => {});
  const account = await loadAccount();
  if (account.ok) isInApp.value = true;
  else if (isSessionError(account)) endMailSession('expired');
  else setError(account);
}

/** What only Mail's own apps need is loaded only in them. */
async function joinShell(): Promise<void> {
  if (!isInShell() && !/VexlaMailShell/i.test(navigator.userAgent)) return;
  const { armShellUpdate, hydrateMailToken, shareSession } = await import('./shell/start-shell.ts');
  armShellUpdate().catch(() => {});
  await hydrateMailToken();
  shareSession();
}

async function registerWorker(): Promise<void> {
  // With `none` the browser goes past its HTTP cache when it checks the worker and its imports for
  // updates.
  const registration = await navigator.serviceWorker.register('/mail/mail-sw.js', {
    scope: '/mail/',
    updateViaCache: 'none',
  });
  await registration.update();
}

export async function startMail(): Promise<void> {
  withholdSessionToken();
  holdInstallPrompt();
  ensureAppleMeta();
  followTheme();
  followSafeArea();
  followOtherTabs();
  guardServerLinks();

  // A shell that fails is reported, and the start goes on without it.
  await joinShell().catch(reportError);
  await resumeSession();
  // Rendered after the session check, so a resumed session does not show the sign-in card first.
  render(<MailPage />, document.querySelector('#root') ?? document.body);
  registerWorker().catch(() => {});
  // Fetched while the person types. A failure is shown when the client is needed.
  await whenIdle()
    .then(loadApp)
    .catch(() => {});
}
