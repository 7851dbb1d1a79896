/*
 * Holds the actions an agency takes on its clients and packages: editing, deleting, billing and
 * opening a client. The two drawers at the end show a record and start these actions, which pass
 * their request to a shared form or to runRequest. Packages are held in one resource that follows
 * changes to its path, and the texts, counts and forms here read it together with the shared
 * clients. Billing reads the client again before it asks for confirmation, so the question does
 * not rest on the listed row alone.
 */
import { Pen, Receipt } from 'lucide-preact';
import type { AgencyClient, AgencyPackage } from '#contract/agency/agency.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { follow } from '#core/requests/changes.ts';
import { type Failure, mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import {
  billingCycles,
  billingModels,
  checkoutReady,
  clientStatuses,
  packagePrice,
  withPackageId,
} from '#features/agency/agency-words.ts';
import { billQuestion, clientToBill, standingFee } from '#features/agency/bill-question.ts';
import { openClientForm } from '#features/agency/client-form.tsx';
import { packageDeletion } from '#features/agency/package-deletion.ts';
import { openPackageForm } from '#features/agency/package-form.tsx';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { adsData, adsScope, clients } from '../ads-data.ts';
import { setActiveClient } from '../frame/client-bar.tsx';
import { friendlyError, savedText, worded } from '../frame/failures.ts';
import { openInfoDrawer } from '../frame/info-drawer.tsx';

/**
 * Unlike accounts and campaigns this is not kept per client: packages are what clients get
 * assigned, so one list serves them all.
 */
export const packages = follow(
  createResource(async () =>
    mapResult(await adsData.rows('GET /ads-manager/packages', 'packages?'), (rows) => rows.map(withPackageId)),
  ),
  '/ads-manager/packages',
);

const nameRequired = () => lang('Name is required', 'Jina linahitajika');
const invoiceRaised = () => lang('Invoice raised', 'Ankara imetolewa');
/**
 * Builds a failure handler: the code ads_fee_zero gives the text passed in, which says what to set
 * first, and other failures get the usual wording.
 */
const unlessFeeZero = (text: string) => (failure: Failure) =>
  failure.data.error === 'ads_fee_zero' ? text : friendlyError(failure);

/**
 * Describes the fee for display. A percent model with 12 reads "12% of spend" and one with no
 * percent reads 0%; a model that is neither percent nor flat fee reads as a subscription. Compare
 * feeToBill, which gives an empty text when there is no fee.
 */
export function feeText({ billingModel, feePercent, monthlyFeeTzs }: AgencyClient): string {
  if (billingModel === 'percent_of_spend')
    return lang(`${feePercent ?? 0}% of spend`, `${feePercent ?? 0}% ya matumizi`);
  return billingModel === 'flat_fee'
    ? formatMoney(monthlyFeeTzs ?? 0) + lang('/mo', '/mwezi')
    : lang('subscription', 'usajili');
}

/**
 * A client whose package is not in the loaded list, or whose list has not loaded yet, also reads
 * "No package".
 */
export function packageText(client: AgencyClient): string {
  const plan = packages.data?.find(({ packageId }) => packageId === client.packageId);
  return plan ? `${plan.name} - ${packagePrice(plan)}` : lang('No package', 'Hakuna kifurushi');
}

/**
 * Undefined until the clients have loaded, which is different from 0, a package that no client
 * has.
 */
export const assignedCount = ({ packageId }: AgencyPackage) =>
  clients.data?.filter((client) => client.packageId === packageId).length;

/**
 * Without a client it creates one, with a client it updates that one. The packages are loaded
 * first because the form offers them, and a failed load is told and opens no form.
 */
export async function editClient(client?: AgencyClient): Promise<void> {
  const offered = await forDialog(packages.load());
  // No result at all, as opposed to a failed one, ends the action without a message.
  if (!offered) return;
  if (!offered.ok) {
    toast(friendlyError(offered), 'error');
    return;
  }
  void openClientForm({
    client,
    clients,
    packages: offered.data,
    nameRequired: nameRequired(),
    success: savedText,
    // Notes are taken out and never sent. For the fees, a stored 10 that was emptied goes as 0, a
    // typed 0 is kept as 0, and a fee that was neither stored nor typed stays undefined.
    save({ notes: _notes, feePercent, monthlyFeeTzs, ...values }, stored) {
      // A fee that is left out stays, so one that was emptied goes as 0.
      const body = {
        ...values,
        feePercent: feePercent ?? (stored.feePercent ? 0 : undefined),
        monthlyFeeTzs: monthlyFeeTzs ?? (stored.monthlyFeeTzs ? 0 : undefined),
      };
      return worded(
        client
          ? adsData.call('POST /ads-manager/clients/:id', { params: { id: client.clientId }, body, updates: true })
          : adsData.call('POST /ads-manager/clients', { body }),
      );
    },
  });
}

export function editPackage(plan?: AgencyPackage): void {
  void openPackageForm({
    plan,
    packages,
    nameRequired: nameRequired(),
    success: savedText,
    // The plan decides between update and create, and it also fills packageId in the path. It is
    // the plan the form was opened with, so the edited values cannot redirect the request to
    // another package.
    save: (body) =>
      worded(
        plan
          ? adsData.call('POST /ads-manager/packages/:packageId', { params: plan, body, updates: true })
          : adsData.call('POST /ads-manager/packages', { body }),
      ),
  });
}

/**
 * Answers whether the package was deleted, and the drawer relies on this to stay open after a
 * refusal or a cancelled question.
 */
export async function deletePackage(plan: AgencyPackage): Promise<boolean> {
  return runRequest({
    confirm: await packageDeletion(plan, clients),
    request: () =>
      adsData.call('DELETE /ads-manager/packages/:packageId', { params: plan, bare: true, body: adsScope() }),
    success: lang('Package deleted', 'Kifurushi kimefutwa'),
    failure: friendlyError,
  });
}

const billsOf = (id: string) => adsData.rows('GET /ads-manager/clients/:id/bills', 'bills?', { params: { id } });

/**
 * Words the fee for the confirmation. A percent of 5 gives "5% of the ad spend not yet billed",
 * with no amount worked out here; a flat fee gives its monthly sum. A fee of 0 or none gives an
 * empty text.
 */
function feeToBill({ billingModel, feePercent, monthlyFeeTzs }: AgencyClient): string {
  if (billingModel === 'percent_of_spend' && feePercent)
    return lang(
      `${feePercent}% of the ad spend not yet billed`,
      `${feePercent}% ya matumizi ya matangazo ambayo hayajatozwa`,
    );
  return billingModel === 'flat_fee' && monthlyFeeTzs ? formatMoney(monthlyFeeTzs) : '';
}

async function billFee(listed: AgencyClient) {
  const { clientId: id } = listed;
  // The two reads do not depend on each other, so they run together. The bills are handed on as a
  // result, which may be a failure, and billQuestion has to deal with both.
  const [client, bills] = await Promise.all([clientToBill(clients, listed), billsOf(id)]);
  return runRequest({
    confirm: billQuestion(client, feeToBill(client), bills),
    request: () => adsData.call('POST /ads-manager/clients/:id/invoice', { params: { id } }),
    success: invoiceRaised(),
    failure: unlessFeeZero(
      lang('No fee to bill (set a fee / spend first)', 'Hakuna ada ya kutoza (weka ada / tumia kwanza)'),
    ),
  });
}

async function billPackage(listed: AgencyClient) {
  const { clientId: id } = listed;
  // The packages are reloaded instead of taken from the held list, so the fee in the question
  // comes from a current price. All three reads must end before the question can be put.
  const read = await forDialog(
    Promise.all([clientToBill(clients, listed), packages.reload({ quietly: true }), billsOf(id)]),
  );
  // Nothing has been billed at this point, so leaving here or on failed packages below has no
  // effect to undo.
  if (!read) return false;
  const [client, offered, bills] = read;
  const { packageId } = client;
  if (!offered.ok) {
    toast(friendlyError(offered), 'error');
    return false;
  }
  return runRequest({
    confirm: billQuestion(client, standingFee(client, offered.data, packageId), bills),
    // An empty package id is sent as undefined, which leaves the field out of the JSON body.
    request: () =>
      adsData.call('POST /ads-manager/clients/:id/bill', {
        params: { id },
        body: { packageId: packageId || undefined },
      }),
    // When openAnsweredPage reports that it dealt with the checkout address, the success text is
    // empty, as it was already given both wordings; otherwise the plain "Invoice raised" is shown.
    success: ({ checkoutUrl }) =>
      openAnsweredPage(checkoutUrl, { opened: invoiceRaised(), ready: checkoutReady() }) ? '' : invoiceRaised(),
    failure: unlessFeeZero(lang('Assign a package or set a fee first', 'Mpe kifurushi au weka ada kwanza')),
  });
}

/**
 * The client is set before the section changes, so the dashboard opens for that client and not for
 * the one chosen before.
 */
export function openClient({ clientId }: AgencyClient): void {
  setActiveClient(clientId);
  showSection('dashboard');
}

/**
 * Closes the drawer first and then starts the action, so a form does not open on top of it. The
 * billing buttons do not use this, so their drawer stays open behind the question.
 */
const after = (close: () => void, run: () => unknown) => () => {
  close();
  void run();
};

/**
 * Missing values get the defaults the labels assume: no billing model reads as subscription and no
 * status as active. The title falls back from name to company to id, so it is not blank for a
 * client without a name.
 */
export function openClientDrawer(client: AgencyClient) {
  return openInfoDrawer((close) => ({
    kind: lang('Agency client', 'Mteja wa wakala'),
    title: client.name || client.companyName || client.clientId,
    rows: [
      [lang('Company', 'Kampuni'), client.companyName],
      [lang('Contact', 'Mhusika'), client.contactPerson],
      [WORDS.email(), client.email],
      [WORDS.phone(), formatPhone(client.phone)],
      [lang('Billing model', 'Mfumo wa malipo'), billingModels.label(client.billingModel || 'subscription')],
      [lang('Fee', 'Ada'), feeText(client)],
      [lang('Package', 'Kifurushi'), packageText(client)],
      [WORDS.status(), clientStatuses.label(client.status || 'active')],
    ],
    raw: client,
    children: (
      <Row>
        <Button icon={Receipt} onClick={() => billFee(client)}>
          {lang('Bill fee', 'Toza ada')}
        </Button>
        <Button icon={Receipt} onClick={() => billPackage(client)}>
          {lang('Bill package', 'Toza kifurushi')}
        </Button>
      </Row>
    ),
    footer: (
      <>
        <Button icon={Pen} onClick={after(close, () => editClient(client))}>
          {WORDS.edit()}
        </Button>
        <Button variant="primary" onClick={after(close, () => openClient(client))}>
          {lang('Open client', 'Fungua mteja')}
        </Button>
      </>
    ),
  }));
}

/**
 * Delete waits for the outcome and closes the drawer on success alone, while Edit closes it at
 * once because the form takes over. A missing billing cycle is shown as monthly.
 */
export function openPackageDrawer(plan: AgencyPackage) {
  return openInfoDrawer((close) => ({
    kind: lang('Client package', 'Kifurushi cha mteja'),
    title: plan.name || plan.packageId,
    rows: [
      [WORDS.price(), formatMoney(plan.priceTzs)],
      [lang('Billing cycle', 'Mzunguko wa malipo'), billingCycles.label(plan.billingCycle || 'monthly')],
      [lang('Assigned clients', 'Wateja walionacho'), assignedCount(plan)],
      [WORDS.status(), clientStatuses.label(plan.status || 'active')],
      [lang('Package ID', 'Namba ya kifurushi'), plan.packageId],
    ],
    raw: plan,
    footer: (
      <>
        <Button variant="danger" onClick={async () => (await deletePackage(plan)) && close()}>
          {WORDS.delete()}
        </Button>
        <Button icon={Pen} onClick={after(close, () => editPackage(plan))}>
          {WORDS.edit()}
        </Button>
      </>
    ),
  }));
}
