/*
 * Exchanges a sign-in code for a loans token and shows the borrower's loans in five tabs. The
 * token must be kept before the borrower data is asked for, so start keeps it first and only then
 * announces a change under /mf. View draws from the shared borrower resource, while the reports
 * and profile tabs pass LazyView a loader that imports their code dynamically.
 */
import { FileText, House, Receipt, UserRound, Wallet } from 'lucide-preact';
import { SHORTEST_PASSWORD } from '#contract/auth/registration.ts';
import { lang } from '#core/language.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { fail, failureText, type Result } from '#core/requests/request.ts';
import { borrower, borrowerData } from '#features/microfinance/borrower/borrower-data.ts';
import { Dashboard } from '#features/microfinance/borrower/dashboard.tsx';
import { LoanCards } from '#features/microfinance/borrower/loan-cards.tsx';
import { PaymentHistory } from '#features/microfinance/borrower/payment-history.tsx';
import { LazyView } from '#shell/portal/lazy-view.tsx';
import { PortalTabs } from '#shell/portal/portal-frame.tsx';
import { sendPortalToken } from '#shell/portal/portal-requests.ts';
import { createPortalSession } from '#shell/portal/portal-session.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { BORROWER_TOKEN_KEY } from './session/visit.ts';

const borrowerSession = createPortalSession({ key: BORROWER_TOKEN_KEY, keptFor: 'tab' });
// The second path lies outside /api/mf/, so it has to be named on its own for the token to go with
// it.
sendPortalToken(borrowerSession, { paths: ['/api/mf/', '/api/auth/validate-email'] });

/**
 * Gives false when both fields will do, and otherwise one message that covers either problem. A
 * missing current password counts as empty, and so as a problem.
 */
const passwordProblem = ({ currentPassword = '', newPassword = '' }) =>
  (!currentPassword || newPassword.length < SHORTEST_PASSWORD) &&
  lang('Enter current password and a new password (8+ chars).', 'Weka nenosiri la sasa na jipya (herufi 8+).');

const idPlaceholder = (isNidaNumber: boolean) =>
  isNidaNumber
    ? lang('20-digit NIDA', 'NIDA yenye tarakimu 20')
    : lang('Enter ID as printed', 'Weka namba kama ilivyo kwenye kitambulisho');

const loadReports = async () => ({
  View: (await import('#features/microfinance/borrower/borrower-reports.tsx')).BorrowerReports,
});
async function loadProfile() {
  const { Profile } = await import('#features/microfinance/borrower/profile.tsx');
  // The component is wrapped so that it needs no props from LazyView; both helpers are bound here.
  return { View: () => <Profile passwordProblem={passwordProblem} idPlaceholder={idPlaceholder} /> };
}

export async function start(code: string | undefined): Promise<Result> {
  if (!code) return fail(lang('Could not start MFI session.', 'Imeshindwa kufungua taarifa zako za mikopo.'));
  // The earlier token goes before the code is exchanged, so a failed sign-in cannot leave the
  // previous borrower's session in use.
  borrowerSession.forget();
  const result = await borrowerData.call('POST /mf/client-portal/consume-sso', { body: { code } });
  const fallback = lang('MFI sign-in failed.', 'Imeshindwa kuingia MFI.');
  if (!result.ok)
    return fail(
      failureText(result, { fallback, unreachable: lang('Could not reach MFI Client.', 'Imeshindwa kufikia MFI.') }),
    );
  // A reply can succeed and still carry no token. That counts as a failed sign-in, and nothing is
  // kept.
  if (!result.data.token) return fail(fallback);
  borrowerSession.keep(result.data.token);
  announceChanges('/mf');
  return result;
}

export function View() {
  return (
    <Loaded resource={borrower} failed={lang('Could not load MFI dashboard.', 'Imeshindwa kupakia dashibodi ya MFI.')}>
      {(client) => (
        <PortalTabs
          label={lang('My Loans', 'Mikopo Yangu')}
          tabs={[
            { id: 'home', icon: House, label: WORDS.dashboard(), panel: <Dashboard client={client} /> },
            { id: 'loans', icon: Wallet, label: lang('Loans', 'Mikopo'), panel: <LoanCards /> },
            { id: 'payments', icon: Receipt, label: lang('Payments', 'Malipo'), panel: <PaymentHistory /> },
            { id: 'reports', icon: FileText, label: WORDS.reports(), panel: <LazyView load={loadReports} /> },
            {
              id: 'profile',
              icon: UserRound,
              label: lang('Profile', 'Wasifu'),
              panel: <LazyView load={loadProfile} />,
            },
          ]}
        />
      )}
    </Loaded>
  );
}
