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
import { SignInCard } from './sign-in/sign-in-card.tsx';
import '#ui/theme/base.css';

const loadApp = () => import('./frame/mail-app.tsx');

const MailPage = () => (isInApp.value ? <LazyView load={loadApp} /> : <SignInCard />);

/** A passing failure keeps the token, so that the next start resumes the session. */
async function resumeSession(): Promise<void> {
  if (!mailToken.peek()) return;
  loadApp().catch(() => {});
  const account = await loadAccount();
  if (account.ok) isInApp.value = true;
  else if (isSessionError(account)) endMailSession('expired');
  else setError(account);
}

export async function startMail(): Promise<void> {
  withholdSessionToken();
  holdInstallPrompt();
  ensureAppleMeta();
  followTheme();
  followSafeArea();
  followOtherTabs();
  guardServerLinks();

  await resumeSession();
  render(<MailPage />, document.querySelector('#root') ?? document.body);
  // Fetched while the person types. A failure is shown when the client is needed.
  await whenIdle()
    .then(loadApp)
    .catch(() => {});
}
