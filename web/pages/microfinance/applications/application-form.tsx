/*
 * Files a new loan application together with its guarantors, collateral and signed form, keeping a
 * draft along the way. The application is stored first because the rest is attached by its id;
 * later trouble therefore turns into warnings, not a failed submission. Two guards protect the
 * values: picks restored from a draft are checked against fresh lists, and a change of client
 * offers to clear what was entered for the former one.
 */
import { useEffect, useRef } from 'preact/hooks';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { draftIsKept, FormDraft } from '#ui/form/form-draft.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { formModes } from '../form-field-modes.ts';
import { takeFormerDraft } from '../former-draft.ts';
import { clients, errorAndReason, groups, lendingData } from '../lending-data.ts';
import { clientName, ownName } from '../names.ts';
import { type PendingSecurity, PendingSecurityFields, storeSecurity } from '../security/pending-security.tsx';
import {
  ApplicationFields,
  applicationInput,
  type ApplicationValues,
  applicationValues,
  productOf,
} from './application-fields.tsx';
import { fileSignedForm, SignedFormField } from './signed-form.tsx';
import { securityHint } from './terms-estimate.ts';

type Values = ApplicationValues & PendingSecurity;

/** A draft may name a record that has been deleted since. An empty list proves nothing. */
async function dropStalePick<Row>(
  field: Field<string>,
  list: Resource<Row[]>,
  idOf: (row: Row) => string,
  message: string,
) {
  // Remembered before the reload, because the member can pick something else while it runs. The
  // check after it then leaves the newer pick alone.
  const picked = field.value;
  if (!picked) return;
  const fresh = await list.reload();
  // A failed reload is no proof of a deletion either, so the pick stays.
  if (!fresh.ok || fresh.data.length === 0 || field.value !== picked) return;
  if (fresh.data.some((row) => idOf(row) === picked)) return;
  field.value = '';
  toast(message, 'error');
}

/**
 * Both checks run side by side and nobody waits for them, so the restored form is usable at once.
 * Each clears its own field and shows its own message.
 */
function dropStalePicks(fields: Record<'clientId' | 'groupId', Field<string>>): void {
  const gone = (kind: string) =>
    `The ${kind} saved in this form no longer exists — it may have been deleted. Pick again.`;
  const clientGone = lang(
    gone('client'),
    'Mteja aliyehifadhiwa kwenye fomu hii hayupo tena — huenda amefutwa. Chagua tena.',
  );
  const groupGone = lang(
    gone('group'),
    'Kikundi kilichohifadhiwa kwenye fomu hii hakipo tena — huenda kimefutwa. Chagua tena.',
  );
  void dropStalePick(fields.clientId, clients, (client) => client.clientId, clientGone);
  void dropStalePick(fields.groupId, groups, (group) => group.groupId, groupGone);
}

/** Once the application is stored, whatever else fails is a warning: it can be added from the application's view. */
async function create(values: Values): Promise<Result<{ application: LoanApplication; warnings: string[] }>> {
  // applicationInput leaves out the security and the files, which follow in separate calls. The
  // member filing is added here, as it is no form field.
  const body = { ...applicationInput(values), createdByUserId: actingUserId() };
  const created = await lendingData.call('POST /mf/applications', { body });
  if (!created.ok) return created;
  const { applicationId } = created.data;
  // storeSecurity returns what it could not store: ['a', 'b'] is worded as 'a; b'. An empty list
  // gives '', which the filter below removes, so full success leaves no warnings.
  const unsaved = (await storeSecurity(applicationId, values)).join('; ');
  const warnings = [
    unsaved && lang(`Application saved, but not its ${unsaved}`, `Ombi limehifadhiwa, ila si ${unsaved}`),
    (await fileSignedForm(applicationId, values.signedForm)) ?? '',
  ].filter(Boolean);
  return succeed({ application: created.data, warnings });
}

/** What was given for one client does not pass to the next unasked, least of all from a draft. */
function ClientChange({ form }: { form: Pick<FormState<Values>, 'values' | 'set'> }) {
  // Keeps the last client that was not empty, in a ref because changing it needs no redraw. Going
  // from A to empty to B still asks about A, while going from A to empty and back to A asks
  // nothing.
  const lastId = useRef('');
  const { clientId } = form.values;

  // Clears only on a clear yes. The new client was already noted before the question, so after
  // "Keep" it does not come up again until the client changes once more.
  async function offerToClear(former: string) {
    const question = lang(
      `The group, guarantors, collateral and signed form were entered for ${former}. Take them out?`,
      `Kikundi, wadhamini, dhamana na fomu iliyosainiwa ni za ${former}. Ziondolewe?`,
    );
    const isWanted = await vxConfirm(question, {
      okText: lang('Take out', 'Ondoa'),
      cancelText: lang('Keep', 'Bakiza'),
    });
    if (isWanted) form.set({ groupId: '', guarantors: [], collateral: [], signedForm: [] });
  }

  // Runs on a change of client alone, so adding a guarantor does not raise the question. The first
  // client asks nothing, having no former one. After that a group or a single entry is enough: no
  // group and one guarantor count 1, which is above 0.
  useEffect(() => {
    const formerId = lastId.current;
    if (!clientId || clientId === formerId) return;
    lastId.current = clientId;
    const { groupId, guarantors, collateral, signedForm } = form.values;
    const hasMore = groupId !== '' || guarantors.length + collateral.length + signedForm.length > 0;
    if (formerId && hasMore) void offerToClear(clientName({ clientId: formerId }));
  }, [clientId]);
  return null;
}

export function newApplication() {
  // Uses the same name as the FormDraft below and must come before the dialog that mounts it.
  takeFormerDraft('mf.newApplicationDraft');
  const initial: Values = { ...applicationValues({}), guarantors: [], collateral: [] };
  return openFormDialog({
    title: lang('New Loan Application', 'Ombi Jipya la Mkopo'),
    description: lang(`Filed by ${ownName()}`, `Linawasilishwa na ${ownName()}`),
    size: 'large',
    submitLabel: lang('Submit Application', 'Wasilisha Ombi'),
    discardMessage: draftIsKept(),
    initial,
    // Either kind of security will do: one guarantor and no collateral count 1 and pass, none of
    // either is refused. Where security is optional or hidden this gives false, which is no
    // message.
    validate: ({ guarantors, collateral }) =>
      formModes.value.application.security === 'required' &&
      guarantors.length + collateral.length === 0 &&
      lang('Add a guarantor or collateral.', 'Ongeza mdhamini au dhamana.'),
    submit: create,
    // The application exists in both cases. With warnings they are shown instead of the success
    // message, one per line.
    onSaved({ application: { applicationNumber }, warnings }) {
      if (warnings.length > 0) toast(warnings.join('\n'), 'error');
      else toast(lang(`Application ${applicationNumber} submitted!`, `Ombi ${applicationNumber} limewasilishwa!`));
    },
    failure: errorAndReason(),
    body(form) {
      const { fields, values } = form;
      const product = productOf(values);
      // Read while rendering, so the form follows the current field modes. 'hidden' leaves the
      // security fields out altogether, and their hint waits until a known product is picked.
      const { security } = formModes.value.application;
      return (
        <>
          <FormDraft form={form} name="mf.newApplicationDraft" onRestored={() => dropStalePicks(fields)} />
          <ClientChange form={form} />
          <ApplicationFields fields={fields} values={values} />
          {security !== 'hidden' && (
            <PendingSecurityFields
              fields={fields}
              required={security === 'required'}
              hint={product && securityHint(product, security === 'required')}
            />
          )}
          <SignedFormField field={fields.signedForm} />
        </>
      );
    },
  });
}
