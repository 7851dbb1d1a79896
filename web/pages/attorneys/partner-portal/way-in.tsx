/*
 * Shows a partner the portal's home, or a framed message when the portal's data could not be
 * loaded.
 */
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { LazyView } from '#shell/portal/lazy-view.tsx';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { loadHome, shown } from './partner-session.ts';

/** A link may open the portal without leaving a session. */
export function WayIn() {
  const state = shown.state.value;
  // Any state but a failed one mounts the home, which can therefore appear before the data has
  // come.
  if (state.status !== 'failed') return <LazyView load={loadHome} />;
  // Shown for a 401 alone; other failures are worded by failureText.
  const refused = lang(
    'This link is no longer valid. Ask the firm for a new one.',
    'Kiungo hiki hakitumiki tena. Omba kipya kutoka kwa kampuni.',
  );
  return (
    <AuthFrame
      title={lang('Partner portal', 'Portal ya mshirika')}
      description={state.failure.status === 401 ? refused : failureText(state.failure)}
    />
  );
}
