/*
 * Lists an agency's client brands and carries out what can be done to one: add, edit, bill or
 * remove it. The same list serves the agency page and a dialog that other screens can open. Each
 * action first gathers what its form or question has to show, such as packages, planned posts or
 * earlier bills, and only then lets the user confirm. Clients and packages are shared resources,
 * and removing the client in scope also clears that scope.
 */
import { Plus } from 'lucide-preact';
import { type AgencyClient, isSubscriber } from '#contract/agency/agency.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { billingModels, checkoutReady, clientStatuses } from '#features/agency/agency-words.ts';
import { BillBadge } from '#features/agency/bill-badge.tsx';
import { billQuestion, clientToBill, standingFee } from '#features/agency/bill-question.ts';
import { openClientForm } from '#features/agency/client-form.tsx';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { personColumn } from '#ui/table/person-column.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { pendingEntries } from '../posts/post-rules.ts';
import { activeClientId, clients, packages, smSetActiveClient, socialData } from '../social-data.ts';

/**
 * Adds a client when called without one and edits the given one otherwise. The packages are loaded
 * first because the form offers them as choices.
 */
export async function editClient(client?: AgencyClient): Promise<unknown> {
  const plans = await forDialog(packages.load());
  // No result at all ends quietly, while a failed answer is shown as an error. The form opens in
  // neither case.
  if (!plans) return undefined;
  if (!plans.ok) return toast(failureText(plans), 'error');
  const notSaved = lang('Could not save client', 'Imeshindwa kuhifadhi mteja');
  return openClientForm({
    client,
    clients,
    packages: plans.data,
    packageOrFee: true,
    withNotes: true,
    nameRequired: lang('Client name required', 'Jina la mteja linahitajika'),
    // The acting user is recorded only when the client is created. An edit sends the form's body
    // as it is.
    save: (body) =>
      client
        ? socialData.call('PATCH /social-media/clients/:clientId', { params: { clientId: client.clientId }, body })
        : socialData.call('POST /social-media/clients', { body: { ...body, createdByUserId: actingUserId() } }),
    // The CRM note is added only for a new client whose answer carries a customer id. Otherwise a
    // falsy value goes to dotted in its place.
    success: ({ crmCustomerId }, { name }) =>
      client
        ? lang(`${name} updated`, `${name} amesasishwa`)
        : dotted(
            lang(`${name} added`, `${name} ameongezwa`),
            crmCustomerId && lang('linked to CRM', 'ameunganishwa na CRM'),
          ),
    failure: {
      fallback: client ? notSaved : lang('Could not create client', 'Imeshindwa kuunda mteja'),
      unreachable: notSaved,
      order: ['message'],
    },
  });
}

/** What was planned for the client's channels outlives the client. */
async function plannedPosts(clientId: string): Promise<string> {
  const posts = await socialData.rows('GET /social-media/posts', 'posts?', { query: { clientId } });
  // A failed read gives no sentence instead of an error, so the removal question can still be
  // asked, just without this warning.
  if (!posts.ok) return '';
  const count = pendingEntries(posts.data).length;
  if (count === 0) return '';
  // Swahili needs its own branch for one post because the noun and the verbs around it change too:
  // "Chapisho 1 lililopangwa" but "Machapisho 3 yaliyopangwa". In English, counted takes care of
  // the noun.
  return lang(
    `${counted(count, 'scheduled post')} will still go out on them unless deleted in the Calendar.`,
    count === 1
      ? 'Chapisho 1 lililopangwa bado litachapishwa humo lisipofutwa kwenye Kalenda.'
      : `Machapisho ${count} yaliyopangwa bado yatachapishwa humo yasipofutwa kwenye Kalenda.`,
  );
}

async function removeClient({ clientId, name }: AgencyClient): Promise<void> {
  const question = lang(
    `Remove ${name}? Its channels return to the agency, and its invoices stay.`,
    `Ondoa ${name}? Akaunti zake zitarudi kwa wakala, na ankara zake zitabaki.`,
  );
  // Read before asking, since the sentence becomes part of the confirmation. When it is empty, the
  // trim below removes the space left after the question.
  const planned = await plannedPosts(clientId);
  const removed = await runRequest({
    confirm: { message: `${question} ${planned}`.trim(), danger: true },
    request: () => socialData.call('DELETE /social-media/clients/:clientId', { params: { clientId } }),
    success: lang(`${name} removed`, `${name} ameondolewa`),
  });
  // If the removed client was the one in scope, the scope is cleared, or other pages would go on
  // asking for a client that is gone. A falsy result from runRequest leaves the scope alone.
  if (removed && activeClientId.value === clientId) smSetActiveClient();
}

function billFailure(failure: Failure, { billingModel }: AgencyClient): string {
  const { error, code } = failure.data;
  // The error field is preferred and the code is used only when it is null or undefined. With
  // neither, String gives the word "undefined", which doesn't match, so the general message below
  // is used. A zero fee has two causes: a client billed by ad spend has no fee to raise here, and
  // others still lack a package or fee.
  if (String(error ?? code).includes('social_fee_zero'))
    return billingModel === 'percent_of_spend'
      ? lang(
          'A share of ad spend is billed in Ads Manager',
          'Asilimia ya matumizi ya matangazo hutozwa kwenye Usimamizi wa Matangazo',
        )
      : lang('Assign a package or set a fee first', 'Mpe kifurushi au weka ada kwanza');
  const [failed, reason] = [lang('Could not raise invoice', 'Imeshindwa kutoa ankara'), failureText(failure, '')];
  // The colon appears only when there is a reason to follow it.
  return reason ? `${failed}: ${reason}` : failed;
}

/**
 * Works from fresh data, not from the row on screen: the client goes through clientToBill and the
 * packages are reloaded, so the amount in the question doesn't rest on an old list.
 */
async function billClient(listed: AgencyClient): Promise<unknown> {
  const { clientId } = listed;
  // The three reads don't need each other, so they run together and the user waits only for the
  // slowest.
  const [client, plans, bills] = await Promise.all([
    clientToBill(clients, listed),
    packages.reload({ quietly: true }),
    socialData.rows('GET /social-media/clients/:clientId/bills', 'bills?', { params: { clientId } }),
  ]);
  // Only a failed package read stops the billing here. The bills answer goes whole, failed or not,
  // to billQuestion.
  if (!plans.ok) return toast(failureText(plans), 'error');
  // The id counts only for a subscriber, and an empty or null one becomes undefined. The same
  // value sets the fee in the question and goes in the request, so what is confirmed and what is
  // billed name the same package.
  const packageId = (isSubscriber(client) && client.packageId) || undefined;
  return runRequest({
    confirm: billQuestion(client, standingFee(client, plans.data, packageId), bills),
    request: () =>
      socialData.call('POST /social-media/clients/:clientId/bill', {
        params: { clientId },
        body: { packageId },
      }),
    // When openAnsweredPage reports true it has been given its own wording for the opened page, so
    // the text here is empty. Otherwise the invoice exists but there is no checkout to show, and
    // the message says so.
    success: ({ checkoutUrl }) =>
      openAnsweredPage(checkoutUrl, {
        opened: lang('Invoice raised — opening checkout', 'Ankara imetolewa — inafungua malipo'),
        ready: checkoutReady(),
      })
        ? ''
        : lang('Invoice raised — gateway not configured', 'Ankara imetolewa — njia ya malipo haijasanidiwa'),
    // Uses the client from clientToBill, not the listed row, so the wording follows the same
    // billing model as the question did.
    failure: (failure) => billFailure(failure, client),
  });
}

/**
 * A component of its own because it calls a hook, which the cell function of a column could not do
 * reliably. Each row asks for its own client's bills, and BillBadge is given undefined data until
 * they arrive.
 */
function LatestBill({ clientId }: { clientId: string }) {
  return (
    <BillBadge
      bills={socialData.useList('GET /social-media/clients/:clientId/bills', 'bills?', { params: { clientId } }).data}
    />
  );
}

/**
 * Joins whichever parts apply. A subscriber on a package with a fee of 50000 and no percentage
 * gets the package name and the money. The double negation turns 0 into false, so a zero fee adds
 * no part. Until the packages have loaded, the name is left out.
 */
function chargeOf(client: AgencyClient): string {
  const { packageId, monthlyFeeTzs, feePercent } = client;
  const plan = isSubscriber(client) && packages.data?.find((known) => known.packageId === packageId);
  return dotted(plan && plan.name, !!monthlyFeeTzs && formatMoney(monthlyFeeTzs), !!feePercent && `${feePercent}%`);
}

export function ClientList({ heading }: { heading?: string }) {
  // A client without a billing model is shown as a subscription, and one without a status as
  // active.
  return (
    <RecordList<AgencyClient>
      heading={heading}
      source={clients}
      rowKey={({ clientId }) => clientId}
      columns={[
        personColumn(
          lang('Client', 'Mteja'),
          ({ name }) => name,
          ({ logoUrl }) => logoUrl,
        ),
        textColumn(lang('Contact', 'Mawasiliano'), ({ contactPerson }) => contactPerson, {
          detail: ({ phone, email }) => phone || email,
        }),
        textColumn(
          lang('Billing', 'Malipo'),
          ({ billingModel }) => billingModels.label(billingModel || 'subscription'),
          { detail: chargeOf },
        ),
        {
          header: lang('Latest bill', 'Ankara ya karibuni'),
          cell: ({ clientId }) => <LatestBill clientId={clientId} />,
        },
        badgeColumn(WORDS.status(), ({ status }) => clientStatuses.look(status || 'active')),
      ]}
      rowActions={(client) => [
        { label: lang('Bill now', 'Toa ankara'), run: () => billClient(client) },
        { label: WORDS.edit(), run: () => editClient(client) },
        { label: WORDS.remove(), danger: true, run: () => removeClient(client) },
      ]}
      empty={lang('No client brands yet.', 'Bado hakuna chapa za wateja.')}
      emptyAction={{ label: lang('Add client', 'Ongeza mteja'), icon: Plus, run: () => editClient() }}
    />
  );
}

/**
 * Shows the list without a heading, as the dialog's title already names it. The button in the
 * footer adds a client through the same form as the list's empty state.
 */
export function openManageClients() {
  return openDialog(() => (
    <Dialog
      id="smManageClientsOverlay"
      size="wide"
      title={lang('Manage client brands', 'Simamia chapa za wateja')}
      description={lang(
        'Add, edit & remove the brands your agency manages.',
        'Ongeza, hariri na ondoa chapa ambazo wakala wako anasimamia.',
      )}
      footer={
        <Button variant="primary" icon={Plus} onClick={() => void editClient()}>
          {lang('Add client', 'Ongeza mteja')}
        </Button>
      }
    >
      <ClientList />
    </Dialog>
  ));
}
