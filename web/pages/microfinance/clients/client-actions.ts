/*
 * Builds the actions offered on a client and carries out the shorter ones itself. Each action is
 * worked out from the client's status and the user's permissions, and one that does not apply
 * becomes false in the list. Approving, unblacklisting and deleting go straight to a request,
 * while editing, messaging, printing and portal access hand over to modules imported on demand.
 * Editing first reads the client again, since the record at hand may be out of date.
 */
import { type Client, clientDisplayName, withUsualKeys } from '#contract/microfinance/clients/client.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { mfCan } from '../access.ts';
import { historyAction } from '../audit/history-action.ts';
import { errorAndReason, lendingData, serverReason } from '../lending-data.ts';

/**
 * Loaders and not modules: the import happens when an action runs, and later calls reuse the
 * module already loaded.
 */
const portalAccess = () => import('./portal-access.tsx');
const dialogs = () => import('./client-dialogs.tsx');

function approveKyc(client: Client) {
  return runRequest({
    // Sends the status alone, so no other field from a possibly old copy of the client travels
    // with the approval.
    request: () =>
      lendingData.call('PUT /mf/clients/:clientId', { bare: true, params: client, body: { status: 'active' } }),
    success: lang('KYC approved! Client is now active.', 'KYC imeidhinishwa! Mteja sasa ni hai.'),
    failure: serverReason(),
  });
}

function unblacklist(client: Client) {
  // Clears the reason together with the status. It is null and not undefined, because JSON leaves
  // undefined keys out and the server would never see the change.
  const body = { status: 'active', blacklistReason: null } as const;
  return runRequest({
    confirm: {
      message: lang(
        'Are you sure you want to remove this client from the blacklist?',
        'Una uhakika kumtoa mteja kwenye orodha nyeusi?',
      ),
      okText: lang('Remove', 'Toa'),
    },
    request: () => lendingData.call('PUT /mf/clients/:clientId', { bare: true, params: client, body }),
    success: lang('Client removed from blacklist. Now active.', 'Mteja ametolewa kwenye orodha nyeusi. Sasa ni hai.'),
    failure: serverReason(),
  });
}

/**
 * The result of runRequest is returned because clientActions uses it to decide whether to call
 * onDeleted.
 */
function deleteClient(client: Client) {
  const name = clientDisplayName(client);
  return runRequest({
    confirm: {
      message: lang(`Send ${name} to Trash?`, `Tuma ${name} kwenye Tupio?`),
      okText: WORDS.delete(),
      danger: true,
    },
    request: () => lendingData.call('DELETE /mf/clients/:clientId', { bare: true, params: client }),
    success: lang('Client moved to Trash.', 'Mteja amehamishiwa Tupioni.'),
    failure: errorAndReason(),
  });
}

/**
 * Empty name parts are dropped before joining, so a client with only a first name gets no trailing
 * space. A missing email becomes an empty string, and nothing opens if forDialog yields no module.
 */
async function sendMail({ firstName, lastName, email, phoneNumber }: Client) {
  const code = await forDialog(import('#documents/document-mail.ts'));
  const name = [firstName, lastName].filter(Boolean).join(' ');
  void code?.openPerson({ name, email: email ?? '', phone: phoneNumber, messageGroup: 'microfinance-client-message' });
}

/**
 * Offered only while the client awaits KYC and the user may approve it. clientActions does not
 * include it, so a screen that wants this action has to add it itself.
 */
export function kycAction(client: Client): Action | false {
  const isOffered = client.status === 'pending_kyc' && mfCan('approve_kyc');
  return isOffered && { label: lang('Approve KYC', 'Idhinisha KYC'), run: () => approveKyc(client) };
}

/**
 * Kept apart from clientActions, which includes it, so that it can also be shown on its own.
 */
export function unblacklistAction(client: Client): Action | false {
  const isOffered = client.status === 'blacklisted' && mfCan('blacklist');
  return isOffered && { label: lang('Unblacklist', 'Ondoa orodha nyeusi'), run: () => unblacklist(client) };
}

/** The form sends every field, so it starts from the record as it is stored now, and not from a list's copy. */
export async function editClient({ clientId }: Client): Promise<void> {
  // Nothing back from forDialog ends the edit silently, while a failed read shows its reason in a
  // toast. The form opens only on a record that was read.
  const stored = await forDialog(lendingData.call('GET /mf/clients/:clientId', { bare: true, params: { clientId } }));
  if (!stored) return;
  if (!stored.ok) return toast(failureText(stored, errorAndReason()), 'error');
  void (await forDialog(import('./client-form.tsx')))?.openClientEditor(withUsualKeys(stored.data));
}

/**
 * The entries depend on the client passed in, so the list must be built again after a status
 * change. onDeleted lets a screen react once its client is gone, for example by leaving the page.
 */
export function clientActions(client: Client, onDeleted?: () => void): OptionalItems<Action> {
  const isBlacklisted = client.status === 'blacklisted';
  return [
    mfCan('manage_clients') && { label: WORDS.edit(), run: () => editClient(client) },
    { label: lang('Send SMS', 'Tuma SMS'), run: async () => void (await dialogs()).sendDirectSms(client) },
    { label: lang('Send Mail', 'Tuma Barua'), run: () => sendMail(client) },
    {
      label: lang('Client dashboard', 'Dashibodi yake'),
      run: async () => (await portalAccess()).impersonateClient(client),
    },
    mfCan('manage_clients') && {
      label: lang('Set password', 'Weka nenosiri'),
      // The dialog actions go through forDialog and use an optional call, since it may give back
      // nothing.
      run: async () => void (await forDialog(portalAccess()))?.setClientPortalPassword(client),
    },
    historyAction({ title: client.clientNumber, clientId: client.clientId }),
    {
      label: lang('Print forms', 'Chapisha fomu'),
      run: async () => (await forDialog(import('../reports/client-papers.tsx')))?.openPrintForms(client),
    },
    unblacklistAction(client),
    !isBlacklisted &&
      client.status !== 'pending_kyc' &&
      mfCan('blacklist') && {
        label: lang('Blacklist', 'Orodha nyeusi'),
        danger: true,
        // Blacklisting and unblacklisting exclude each other by status. A client in pending_kyc
        // gets neither, only the other entries.
        run: async () => void (await forDialog(dialogs()))?.blacklistClient(client),
      },
    mfCan('delete_client') && {
      label: WORDS.delete(),
      danger: true,
      // onDeleted runs only if deleteClient gives a truthy result, so the caller is not told of a
      // deletion that did not go through.
      run: async () => (await deleteClient(client)) && onDeleted?.(),
    },
  ];
}
