/*
 * Opens the dialogs that register and edit a client, and saves what was entered. On submit the
 * email is checked first, then the client record is written, and then the attachments are sent,
 * since they need a stored client. Both paths end in a `SavedClient`, whose warnings `announce`
 * shows. Editing also asks for a reason, which goes with the record and with the links to its
 * files.
 */
import type { Client } from '#contract/microfinance/clients/client.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { startingBranchId } from '#features/branch-select.tsx';
import { deadEmail } from '#features/microfinance/kyc/kyc-values.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { draftIsKept, FormDraft } from '#ui/form/form-draft.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { withEditReason } from '../ask-reason.tsx';
import { takeFormerDraft } from '../former-draft.ts';
import { errorAndReason, lendingData, readClient } from '../lending-data.ts';
import { clientOption } from '../pickers/record-pickers.tsx';
import { clientFromTyped } from '../pickers/record-search.ts';
import { ClientFields, missingPhoto } from './client-fields.tsx';
import { saveAttachments } from './client-files.ts';
import { clientInput, type ClientValues, clientValues } from './client-values.ts';

interface SavedClient {
  client: Client;
  warnings: string[];
}

/**
 * A failed creation is returned as it is and no file is sent. After a success the result stays a
 * success even if attachments fail, so the form is not submitted again and no second client is
 * created.
 */
async function create(values: ClientValues): Promise<Result<SavedClient>> {
  const body = { ...clientInput(values), createdByUserId: actingUserId() };
  const created = await lendingData.call('POST /mf/clients', { body });
  return created.ok
    ? succeed({ client: created.data, warnings: await saveAttachments(created.data, values) })
    : created;
}

async function update(client: Client, values: ClientValues, editReason: string): Promise<Result<SavedClient>> {
  const body = { ...clientInput(values, client), editReason };
  const updated = await lendingData.call('PUT /mf/clients/:clientId', { bare: true, params: client, body });
  if (!updated.ok) return updated;
  // Carries the client as it was before the edit. `announce` reads just the warnings, so use this
  // result with care if you need the new values.
  return succeed({ client, warnings: await saveAttachments({ clientId: client.clientId, editReason }, values) });
}

function announce({ warnings }: SavedClient, success: string): void {
  // Warnings replace the success message rather than follow it, one per line.
  if (warnings.length > 0) toast(warnings.join('\n'), 'error');
  else toast(success);
}

/** Resolves with the client once saved. `typed` is what was being searched for in a picker. */
export async function newClient(typed = ''): Promise<Client | undefined> {
  takeFormerDraft('mf.newClientDraft');
  const saved = await openFormDialog({
    title: lang('New client', 'Mteja mpya'),
    size: 'large',
    columns: 1,
    submitLabel: lang('Save Client', 'Hifadhi Mteja'),
    discardMessage: draftIsKept(),
    initial: clientValues({
      ...clientFromTyped(typed),
      branchId: startingBranchId(),
      loanOfficerUserId: actingUserId(),
    }),
    validate: (values) => missingPhoto(values),
    // Anything but null or undefined from `deadEmail` becomes the outcome of the submit, and
    // `create` is not called.
    submit: async (values) => (await deadEmail(clientInput(values))) ?? create(values),
    failure: errorAndReason(),
    // The draft's name includes the search text, so typing `Asha` keeps its draft under
    // `mf.newClientDraft:Asha`, while an empty or blank text uses the plain `mf.newClientDraft`.
    body: (form) => (
      <>
        <FormDraft form={form} name={['mf.newClientDraft', typed.trim()].filter(Boolean).join(':')} />
        <ClientFields fields={form.fields} />
      </>
    ),
  });
  if (!saved) return undefined;
  announce(saved, lang('Client saved. Their KYC awaits approval.', 'Mteja amehifadhiwa. KYC yake inasubiri idhini.'));
  return saved.client;
}

/** A client picker's `create`. */
export async function newClientOption(typed: string): Promise<Option | undefined> {
  const client = await newClient(typed);
  return client && clientOption(client);
}

export function openClientEditor(client: Client) {
  const { clientNumber } = client;
  // `update` needs a reason that the form does not hold; the wrapper supplies it, so `submit`
  // passes just the values.
  const edit = withEditReason(
    lang(`client ${clientNumber}`, `mteja ${clientNumber}`),
    (values: ClientValues, editReason) => update(client, values, editReason),
  );
  return openFormDialog({
    title: lang(`Edit Client — ${clientNumber}`, `Hariri Mteja — ${clientNumber}`),
    size: 'large',
    columns: 1,
    submitLabel: lang('Save Changes', 'Hifadhi Mabadiliko'),
    initial: clientValues(client),
    record: editedRecord(readClient, 'clientId', client, clientValues),
    // The stored photo counts here, so an edit does not demand a new one.
    validate: (values) => missingPhoto(values, client),
    // The email is checked before `edit` runs, so a rejected address does not cost the user a
    // typed reason.
    submit: async (values) => (await deadEmail(clientInput(values))) ?? edit(values),
    onSaved: (saved) => announce(saved, lang('Client updated!', 'Mteja amesasishwa!')),
    failure: errorAndReason(),
    body: ({ fields }) => <ClientFields fields={fields} client={client} />,
  });
}
