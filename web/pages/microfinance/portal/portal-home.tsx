/*
 * Shows the signed-in borrower's home as a set of tabs, inside the portal frame or bare when the
 * page is embedded. `View` starts the requests and waits for the borrower, who is then passed down
 * through `Home` to `Sections`. The chosen tab lives in a signal shared by the tab bar and the
 * dashboard, whose apply button moves the borrower to the application form.
 */
import { signal } from '@preact/signals';
import { Calculator, FilePlus2, FileText, House, Receipt, UserRound, Wallet } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import type { Borrower } from '#contract/microfinance/portal/borrower-portal.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { borrower, ownDashboard, ownLoans } from '#features/microfinance/borrower/borrower-data.ts';
import { Dashboard } from '#features/microfinance/borrower/dashboard.tsx';
import { LoanCards } from '#features/microfinance/borrower/loan-cards.tsx';
import { PaymentHistory } from '#features/microfinance/borrower/payment-history.tsx';
import { usePicture } from '#features/microfinance/use-picture.ts';
import { LazyView } from '#shell/portal/lazy-view.tsx';
import { PortalFrame, PortalTabs } from '#shell/portal/portal-frame.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { isEmbedded, lenders, providerLabel, session, switchNotice, switchProvider } from './borrower-session.ts';
import { LoanApplicationForm, LoanEstimate } from './borrowing.tsx';

/**
 * Held outside the components, so the chosen tab survives when they are taken down and built
 * again. Loading the page anew starts at the dashboard.
 */
const openTab = signal('dashboard');

/**
 * `LazyView` is given a module-like object with a `View`, so the named export is wrapped to fit.
 * The profile module is passed on as it is.
 */
const loadReports = async () => ({
  View: (await import('#features/microfinance/borrower/borrower-reports.tsx')).BorrowerReports,
});
const loadProfile = () => import('#features/microfinance/borrower/profile.tsx');

function LenderSwitch({ tenantId }: Borrower) {
  // With one lender or none there is nothing to choose between, so the field is left out.
  if (lenders.value.length < 2) return null;
  const options = lenders.value.map((lender) => ({ value: lender.tenantId, label: providerLabel(lender) }));
  return (
    <SelectField<string>
      id="provider-switcher"
      aria-label={lang('Lender', 'Taasisi')}
      options={options}
      value={tenantId}
      onChange={(chosen) => void switchProvider(chosen)}
    />
  );
}

function Sections({ client }: { client: Borrower }) {
  return (
    <PortalTabs
      label={lang('Borrower portal', 'Portal ya mkopaji')}
      chosen={openTab}
      tabs={[
        {
          id: 'dashboard',
          icon: House,
          label: WORDS.dashboard(),
          panel: <Dashboard client={client} onApply={() => (openTab.value = 'apply')} />,
        },
        { id: 'loans', icon: Wallet, label: lang('My loans', 'Mikopo yangu'), panel: <LoanCards /> },
        { id: 'payments', icon: Receipt, label: lang('Payments', 'Malipo'), panel: <PaymentHistory /> },
        { id: 'apply', icon: FilePlus2, label: lang('Apply', 'Omba'), panel: <LoanApplicationForm /> },
        { id: 'calculator', icon: Calculator, label: lang('Calculator', 'Kikokotoo'), panel: <LoanEstimate /> },
        { id: 'reports', icon: FileText, label: WORDS.reports(), panel: <LazyView load={loadReports} /> },
        { id: 'profile', icon: UserRound, label: lang('Profile', 'Wasifu'), panel: <LazyView load={loadProfile} /> },
      ]}
    />
  );
}

function Home({ client }: { client: Borrower }) {
  // Called before the branch below, because hooks must run in the same order on each render.
  const photoUrl = usePicture(client.photoUrl);
  // Embedded, the tabs stand without the frame, and so without the name, the lender switch and the
  // sign-out button.
  if (isEmbedded)
    return (
      <main class="portal-width portal-main">
        <Sections client={client} />
      </main>
    );
  return (
    <PortalFrame
      name={`${client.firstName} ${client.lastName}`}
      photoUrl={photoUrl}
      caption={dotted(client.institutionName, client.clientNumber, client.group?.groupName)}
      ids={{ name: 'topbar-name' }}
      actions={<LenderSwitch {...client} />}
      onSignOut={session.forget}
    >
      <Sections client={client} />
    </PortalFrame>
  );
}

/**
 * Uses `peek` to read the notice without subscribing to it, then forgets it so that the same
 * switch is not announced again on the next visit.
 */
function announceSwitch(): void {
  if (switchNotice.token.peek()) toast(lang('Provider switched.', 'Taasisi imebadilishwa.'));
  switchNotice.forget();
}

export function View() {
  // The empty list runs this once per mount. The effect after it uses `void` because an effect may
  // return a cleanup function but not a promise.
  useEffect(announceSwitch, []);
  // Asked for beside the borrower, not after: on a slow line that is a round trip less.
  useEffect(() => void Promise.all([ownDashboard.load(), ownLoans.load()]), []);
  // `Home` is built only with a loaded borrower, so the components below it need no check for a
  // missing one.
  return <Loaded resource={borrower}>{(client) => <Home client={client} />}</Loaded>;
}
