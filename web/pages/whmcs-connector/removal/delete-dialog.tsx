/*
 * Opens a form that permanently deletes one WHMCS client, with two optional extras and a typed
 * DELETE as the gate. While it is open, LoginsNote looks up the logins attached to the client and
 * listedNote words what will become of them, following the tick box as it changes. On submit the
 * ticked steps go to deleteClient, and after a save the client roster is refreshed.
 */
import type { ClientLogin } from '#contract/hosting/records.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { roster } from '../clients/roster.ts';
import { connector } from '../frame/connector.ts';
import { deleteClient, type PurgeStep, purgeSteps, transactionsNote } from './purge-run.ts';

/**
 * Only the extras are offered as steps; deleting the client is what the form does in any case. The
 * labels come from purgeSteps, so they read the same as in the purge dialog.
 */
const OPTIONS = ['transactions', 'users'] as const;

/**
 * Takes a list that was really read: empty means there are no logins, not that they are unknown. A
 * login with userId 9 and no email is shown as '#9 (#9)'.
 */
function listedNote(users: ClientLogin[], deletesLogins: boolean): string {
  if (users.length === 0)
    return lang(
      'No separate logins are attached to this client — nothing will be left behind.',
      'Mteja huyu hana akaunti za kuingia — hakuna kitakachobaki.',
    );
  const logins = counted(users.length, 'login');
  const lead = deletesLogins
    ? lang(
        `${logins} will be deleted with the client — except any that also belong to another client, which WHMCS keeps:`,
        'Akaunti hizi zitafutwa, isipokuwa zinazotumiwa na mteja mwingine:',
      )
    : lang(
        `${logins} will survive this delete — tick the option above to remove them with the client, or clear them later from the WHMCS admin Users screen:`,
        'Akaunti hizi zitabaki — weka tiki hapo juu zifutwe pia:',
      );
  return `${lead} ${users.map(({ email, userId }) => `${email ?? `#${userId}`} (#${userId})`).join(' · ')}`;
}

/**
 * Informs only: a lookup that is still loading, or has failed, doesn't hold back the delete, since
 * validate looks at nothing but the typed word.
 */
function LoginsNote({ clientId, deletesLogins }: { clientId: string; deletesLogins: boolean }) {
  const state = connector.useResource('GET /whmcs-connector/clients/:clientId/users', { params: { clientId } }).state
    .value;
  if (state.status === 'loading')
    return <Notice>{lang('Checking which logins are attached…', 'Inakagua akaunti za kuingia…')}</Notice>;
  // A missing supported flag counts as supported, but users must be there as well. An empty array
  // is truthy, so it goes to listedNote for the 'no separate logins' text instead of falling
  // through to the warning.
  if (state.status === 'loaded' && state.data.supported !== false && state.data.users)
    return <Notice>{listedNote(state.data.users, deletesLogins)}</Notice>;
  // Reached when the lookup failed or WHMCS gave no list. The first sentence says which, the
  // second depends on the tick box.
  return (
    <Notice tone="warning">
      {state.status === 'failed'
        ? lang('Could not check attached logins. ', 'Imeshindwa kukagua akaunti. ')
        : lang("This WHMCS doesn't list client logins over the API. ", 'WHMCS hii haiorodheshi akaunti za wateja. ')}
      {deletesLogins
        ? lang('WHMCS will still apply the delete-logins option.', 'WHMCS bado itafuta akaunti hizo.')
        : lang(
            'If the customer has a separate login, remove it from the WHMCS admin Users screen after this.',
            'Kama mteja ana akaunti yake, ifute kwenye ukurasa wa Users wa WHMCS.',
          )}
    </Notice>
  );
}

export function openDeleteClientModal(clientId: string, label: string) {
  // The annotation gives the form's steps their type, which a bare [] in initial would not.
  // Nothing is ticked at the start, so transactions and logins are only touched on request.
  const steps: PurgeStep[] = [];
  const prompt = lang('Type DELETE to confirm.', 'Andika DELETE kuthibitisha.');
  return openFormDialog({
    title: lang('Delete client', 'Futa mteja'),
    description: lang(
      `You are about to permanently delete "${label}" (#${clientId}) from WHMCS. This cannot be undone.`,
      `Unafuta kabisa "${label}" (#${clientId}) kutoka WHMCS. Haiwezi kutenduliwa.`,
    ),
    columns: 1,
    danger: true,
    submitLabel: lang('Delete client', 'Futa mteja'),
    initial: { steps, confirmation: '' },
    // Yields false when the word matches and the prompt as the field's error otherwise. Case and
    // outer spaces are forgiven: ' delete ' passes, 'DELETED' does not.
    validate: ({ confirmation }) => ({ confirmation: confirmation.trim().toUpperCase() !== 'DELETE' && prompt }),
    body: ({ fields }) => (
      <>
        <CheckboxGroupField
          field={fields.steps}
          aria-label={lang('Steps', 'Hatua')}
          layout="column"
          options={OPTIONS.map((value) => ({ value, label: purgeSteps.label(value) }))}
        />
        <LoginsNote clientId={clientId} deletesLogins={fields.steps.value.includes('users')} />
        <TextField field={fields.confirmation} label={lang('Confirmation', 'Uthibitisho')} placeholder="DELETE" />
      </>
    ),
    // Only the steps are passed on; the typed word has done its work in validate.
    submit: (values) =>
      worded(deleteClient(clientId, values.steps), lang('Failed to delete client', 'Imeshindwa kufuta mteja')),
    // Worded from the ticked steps, not from the reply, so it tells what was asked for. A step
    // added to the form needs its own words here.
    success(_reply, values) {
      const logins = values.steps.includes('users')
        ? lang('client-only logins deleted', 'akaunti zimefutwa')
        : lang('logins kept', 'akaunti zimebaki');
      return `${lang('Deleted client', 'Imefuta mteja')} ${label} — ${transactionsNote(values.steps)}, ${logins}.`;
    },
    // Not awaited, so saving doesn't wait for the roster to be read again.
    onSaved: () => void roster.refresh(),
  });
}
