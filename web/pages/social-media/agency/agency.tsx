/*
 * Brings together what an agency manages: its client brands, the packages it bills them for, and
 * which client each channel belongs to. The client and package lists read shared resources, and
 * the same clients are passed on when a package is deleted and when channels are listed. Package
 * changes are sent through socialData, wrapped by the form or by runRequest, which also get the
 * texts for success and failure. While the page is open, returning to its window announces a
 * change to the clients.
 */
import { Package, Plus } from 'lucide-preact';
import { useEffect, useMemo } from 'preact/hooks';
import type { AgencyPackage } from '#contract/agency/agency.ts';
import { lang } from '#core/language.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { joined } from '#core/requests/joined.ts';
import { packagePrice } from '#features/agency/agency-words.ts';
import { packageDeletion } from '#features/agency/package-deletion.ts';
import { openPackageForm } from '#features/agency/package-form.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { channelColumn, clientColumn } from '../connections/manage-connections.tsx';
import { clients, packages, socialData } from '../social-data.ts';
import { ClientList, editClient } from './client-list.tsx';

/**
 * Serves both adding and editing. Whether a plan is given decides the error text, the request and
 * the success text, so the three must keep testing the same thing.
 */
function editPackage(plan?: AgencyPackage) {
  // One text covers both a refused request and an unreachable server, so it is chosen once, before
  // the form opens.
  const failed = plan
    ? lang('Could not update package', 'Imeshindwa kusasisha kifurushi')
    : lang('Could not add package', 'Imeshindwa kuongeza kifurushi');
  return openPackageForm({
    plan,
    packages,
    keepsCycle: true,
    nameRequired: lang('Enter a package name', 'Andika jina la kifurushi'),
    // The billing cycle is sent only when a package is created. An edit sends the name and price
    // alone, whatever cycle the form hands over.
    save: ({ name, priceTzs, billingCycle }) =>
      plan
        ? socialData.call('PATCH /social-media/packages/:packageId', {
            params: { packageId: plan.packageId },
            body: { name, priceTzs },
          })
        : socialData.call('POST /social-media/packages', { body: { name, priceTzs, billingCycle } }),
    success: (name) =>
      plan ? lang('Package updated', 'Kifurushi kimesasishwa') : lang(`${name} added`, `${name} kimeongezwa`),
    failure: { fallback: failed, unreachable: failed, order: ['message'] },
  });
}

/**
 * The confirmation depends on the clients as well as the plan, and is awaited before runRequest is
 * called. The DELETE therefore can't go out before the question has been put together.
 */
async function deletePackage(plan: AgencyPackage) {
  const { packageId, name } = plan;
  return runRequest({
    confirm: await packageDeletion(plan, clients),
    request: () => socialData.call('DELETE /social-media/packages/:packageId', { params: { packageId } }),
    success: lang(`${name} deleted`, `${name} kimefutwa`),
    failure: () => lang('Could not delete package', 'Imeshindwa kufuta kifurushi'),
  });
}

/**
 * Only the archived status has a badge of its own. Any other value, a missing one included, shows
 * as Active. The empty state opens the same form as the page's own action, by calling editPackage
 * without a plan.
 */
function PackageList() {
  return (
    <RecordList<AgencyPackage>
      id="smPackagesList"
      search={false}
      paged={false}
      heading={lang('Packages', 'Vifurushi')}
      source={packages}
      rowKey={({ packageId }) => packageId}
      columns={[
        textColumn(WORDS.name(), ({ name }) => name, { strong: true }),
        textColumn(WORDS.price(), packagePrice, { phone: 'wide' }),
        badgeColumn(WORDS.status(), ({ status }) =>
          status === 'archived'
            ? { label: lang('archived', 'kimehifadhiwa') }
            : { label: lang('Active', 'Hai'), tone: 'success' },
        ),
      ]}
      rowActions={(plan) => [
        { label: WORDS.edit(), run: () => editPackage(plan) },
        { label: WORDS.delete(), danger: true, run: () => deletePackage(plan) },
      ]}
      empty={lang(
        'No packages yet. Add one above to start billing clients.',
        'Bado hakuna vifurushi. Ongeza kimoja hapo juu ili uanze kutoa ankara.',
      )}
      emptyAction={{ label: lang('Add package', 'Ongeza kifurushi'), icon: Package, run: () => editPackage() }}
    />
  );
}

/** Every channel of the company, whichever client is in scope. */
function ChannelAssignments() {
  // No status or client is sent with the request, and disabled channels are dropped below. A
  // company whose channels are all disabled therefore sees the empty text. The memo depends on
  // channels alone, because clients is imported and stays the same object.
  const channels = socialData.useList('GET /social-media/connections', 'connections?');
  // Without the clients, each channel would seem to be unassigned.
  const assigned = useMemo(
    () => joined([channels, clients], () => (channels.data ?? []).filter(({ status }) => status !== 'disabled')),
    [channels],
  );
  return (
    <RecordList
      id="smChannelAssignList"
      search={false}
      paged={false}
      heading={lang('Channel assignments', 'Akaunti za wateja')}
      source={assigned}
      rowKey={({ connectionId }) => connectionId}
      columns={[
        channelColumn(),
        clientColumn(
          lang('Assign channel to a client brand', 'Mpe mteja akaunti hii'),
          lang('— Unassigned (agency) —', '— Haina mteja (wakala) —'),
        ),
      ]}
      failed={lang('Could not load channels.', 'Imeshindwa kupakia akaunti.')}
      empty={lang(
        'No connected channels yet. Connect channels from the Overview, then assign them here.',
        'Bado hakuna akaunti. Ziunganishe kwenye Muhtasari, kisha wape wateja hapa.',
      )}
      emptyAction={false}
    />
  );
}

/**
 * Defined once at module level because removeEventListener needs the very function that was added.
 * An arrow written inline in both calls would never be removed.
 */
const readBillsAgain = () => announceChanges('/social-media/clients');

export function View() {
  // A bill is paid in another window.
  useEffect(() => {
    // Focus fires when the user comes back from the payment window, which is when a bill may have
    // changed. The empty dependency list registers the listener once for each mount.
    addEventListener('focus', readBillsAgain);
    // Without this the listener would outlive the page and go on announcing changes at each return
    // to the window.
    return () => removeEventListener('focus', readBillsAgain);
  }, []);
  // The actions call editClient and editPackage inside arrows, so nothing passed to run can land
  // in their optional parameter and turn an addition into an edit.
  return (
    <Screen
      id="tab-agency"
      title={lang('Agency', 'Wakala')}
      description={lang(
        'The brands that you manage, their channels and their bills.',
        'Chapa unazosimamia, akaunti zao na ankara zao.',
      )}
      mainAction={{ label: lang('Add client', 'Ongeza mteja'), icon: Plus, run: () => editClient() }}
      moreActions={[{ label: lang('Add package', 'Ongeza kifurushi'), icon: Package, run: () => editPackage() }]}
    >
      <ClientList heading={lang('Clients', 'Wateja')} />
      <PackageList />
      <ChannelAssignments />
    </Screen>
  );
}
