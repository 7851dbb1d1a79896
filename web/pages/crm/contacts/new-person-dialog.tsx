/*
 * Opens a form that adds either a lead or a contact, with a switch between the two. problemWith
 * checks the values, then save posts them to the endpoint for the chosen kind and gives back the
 * reply, or an error text if it failed. Lead numbers live in a map that is mirrored in tab
 * storage, and save has to record a number there before sending, so that a retry finds it.
 */
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { LEAD_NUMBERS_KEY } from '#core/storage/company-copies.ts';
import { readForTab, writeForTab } from '#core/storage/storage.ts';
import { crmData } from '#features/crm-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { type PersonKind, personKinds } from '../records.ts';
import { nameProblem, PersonInputs, type PersonValues } from './person-fields.tsx';

type Values = PersonValues & { kind: PersonKind };

/**
 * A contact only has to pass nameProblem, while a lead needs a company and a phone too. Values are
 * trimmed for this test, so spaces count as empty.
 */
function problemWith(values: Values): string | false {
  const lacksDetails = values.kind === 'lead' && !(values.companyName.trim() && values.phoneNumber.trim());
  return (
    nameProblem(values) ||
    (lacksDetails &&
      lang('Name, company and phone are required for a lead.', 'Mtarajiwa anahitaji jina, kampuni na simu.'))
  );
}

/** By what was typed, so that a repeated save is the same request, also after the form was closed or the page reloaded. */
const leadNumbers = new Map<string, string>(JSON.parse(readForTab(LEAD_NUMBERS_KEY) ?? '[]'));

/**
 * Without a number the entry is forgotten. The map is written as an array of pairs because
 * JSON.stringify turns a Map itself into '{}', and pairs are what the Map constructor takes when
 * the copy is read back.
 */
function keepNumber(print: string, leadNumber?: string): void {
  if (leadNumber) leadNumbers.set(print, leadNumber);
  else leadNumbers.delete(print);
  writeForTab(LEAD_NUMBERS_KEY, JSON.stringify([...leadNumbers]));
}

async function save(values: Values) {
  const { kind, source, status, ...typed } = values;
  // Covers the kind and the untrimmed text, so even an added space makes it a different request
  // with its own number.
  const print = JSON.stringify(values);
  // A first save at 1700000000000 milliseconds gets 'LEAD-1700000000000'; repeating it later with
  // the same values finds that number instead of making another.
  const leadNumber = leadNumbers.get(print) ?? `LEAD-${Date.now()}`;
  // Kept before the request goes out, because the answer can be lost after the server has stored
  // the lead. A failed save leaves the entry in place for the retry.
  if (kind === 'lead') keepNumber(print, leadNumber);
  const person = {
    fullName: typed.fullName.trim(),
    companyName: typed.companyName.trim() || undefined,
    phoneNumber: typed.phoneNumber.trim() || undefined,
    emailAddress: typed.emailAddress.trim() || undefined,
    createdByUserId: actingUserId(),
  };
  const reply = await (kind === 'lead'
    ? crmData.call('POST /crm/leads', { body: { ...person, leadNumber, source: source || undefined, status } })
    : crmData.call('POST /crm/contacts', { body: { ...person, source: 'manual', tags: [] } }));
  if (reply.ok) {
    // After a success the number is dropped, so typing the same details again later makes a new
    // lead. For a contact there is no entry and the delete changes nothing.
    keepNumber(print);
    return reply;
  }
  return failureText(
    reply,
    kind === 'lead'
      ? lang('Failed to add lead.', 'Imeshindwa kuongeza mtarajiwa.')
      : lang('Failed to add contact.', 'Imeshindwa kuongeza anwani.'),
  );
}

export function openNewPerson(firstKind: PersonKind = 'contact'): Promise<void> {
  const initial: Values = {
    kind: firstKind,
    fullName: '',
    companyName: '',
    phoneNumber: '',
    emailAddress: '',
    source: '',
    status: 'lead',
  };
  return openDialog((close) => {
    const form = useForm({
      initial,
      validate: problemWith,
      submit: save,
      onSaved: () => close(),
    });
    // Read from the form while drawing, so title, button and inputs follow the switch; switching
    // sets only the kind.
    const kind = form.fields.kind.value;
    const title = kind === 'lead' ? lang('Add lead', 'Ongeza mtarajiwa') : lang('Add contact', 'Ongeza anwani');
    return (
      <FormDialog
        id="newLeadModal"
        messageId="leadModalErr"
        form={form}
        title={title}
        submitLabel={title}
        busyLabel={lang('Adding…', 'Inaongeza…')}
      >
        <Row>
          <Segmented
            label={WORDS.type()}
            options={personKinds.options()}
            value={kind}
            onChange={(next) => form.set({ kind: next })}
          />
        </Row>
        <PersonInputs fields={form.fields} isLead={kind === 'lead'} neededMark=" *" />
      </FormDialog>
    );
  });
}
