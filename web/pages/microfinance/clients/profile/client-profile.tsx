/*
 * Opens a drawer with everything known about one client. `viewClientFullProfile` loads the full
 * profile by id, and `describe` turns the answer into the drawer's heading, badge, actions and
 * tabs. Most tabs are filled from that one answer, while collateral and reports get just the
 * client's id and compliance gets the client record.
 */
import type { FullProfile } from '#contract/microfinance/clients/client-profile.ts';
import { clientDisplayName, withUsualKeys } from '#contract/microfinance/clients/client.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { lendingData } from '../../lending-data.ts';
import { ClientPapersOnDemand } from '../../reports/client-papers-on-demand.tsx';
import { clientActions, kycAction } from '../client-actions.ts';
import { CollateralTab } from './collateral-tab.tsx';
import { ComplianceTab } from './compliance-tab.tsx';
import { References, Visits } from './entry-lists.tsx';
import { CreditTab, FinancesTab, LoansTab, OverviewTab, PersonalTab } from './fact-tabs.tsx';
import { DocumentsTab, PhotosTab } from './file-tabs.tsx';

/**
 * Called with the loaded profile, so a fresh answer gives new props to the tabs, which is how the
 * compliance form learns of changes to the record. `close` is passed to `clientActions` but not to
 * `kycAction`, so the latter has no means of closing the drawer.
 */
function describe(profile: FullProfile, close: () => void): RecordLook {
  const { client } = profile;
  return {
    name: clientDisplayName(client),
    description: dotted(client.clientNumber, formatPhone(client.phoneNumber)),
    badge: statusLook(client.status),
    actions: [kycAction(client), ...clientActions(client, close)],
    tabs: [
      { id: 'overview', label: WORDS.overview(), content: <OverviewTab {...profile} /> },
      { id: 'personal', label: lang('Personal', 'Binafsi'), content: <PersonalTab {...profile} /> },
      { id: 'financial', label: lang('Finances', 'Fedha'), content: <FinancesTab {...profile} /> },
      { id: 'loans', label: lang('Loans', 'Mikopo'), content: <LoansTab {...profile} /> },
      { id: 'credit', label: lang('Credit', 'Ukopeshekaji'), content: <CreditTab {...profile} /> },
      { id: 'photos', label: lang('Photos', 'Picha'), content: <PhotosTab {...profile} /> },
      { id: 'documents', label: lang('Documents', 'Nyaraka'), content: <DocumentsTab {...profile} /> },
      { id: 'collateral', label: lang('Collateral', 'Dhamana'), content: <CollateralTab clientId={client.clientId} /> },
      { id: 'visits', label: lang('Visits', 'Ziara'), content: <Visits {...profile} /> },
      { id: 'references', label: lang('References', 'Marejeo'), content: <References {...profile} /> },
      { id: 'compliance', label: lang('Compliance', 'Uzingatiaji'), content: <ComplianceTab client={client} /> },
      { id: 'reports', label: WORDS.reports(), content: <ClientPapersOnDemand clientId={client.clientId} /> },
    ],
  };
}

/**
 * The resource hook is called inside the callback that renders the dialog, so it belongs to the
 * open drawer rather than to the caller. `withUsualKeys` is applied to the client before
 * `describe` sees it, so the heading, the actions and the tabs all work on the same adjusted
 * record.
 */
export function viewClientFullProfile(clientId: string) {
  return openDialog((close) => (
    <RecordDrawer
      source={lendingData.useResource('GET /mf/clients/:clientId/full-profile', { bare: true, params: { clientId } })}
      size="wide"
      kind={lang('Client', 'Mteja')}
      describe={(profile) => describe({ ...profile, client: withUsualKeys(profile.client) }, close)}
    />
  ));
}
