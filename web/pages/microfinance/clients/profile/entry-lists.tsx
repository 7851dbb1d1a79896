/*
 * Draws the six editable lists of a client's profile, from next of kin to character references,
 * each as a card. One generic component does the shared work: it lists the entries, opens the form
 * that adds one, and asks for a reason before it deletes one. The exported components only
 * configure it, with the list's name, its entries, the words that describe an entry, the starting
 * values and the form fields. The list name goes into the request path, so one POST route and one
 * DELETE route serve all six. No list state is kept here; the entries come from the profile passed
 * in as props.
 */
import { Plus, Trash2 } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { today } from '#contract/calendar-day.ts';
import { inOrder } from '#contract/in-order.ts';
import type {
  FullProfile,
  ProfileEntries,
  ProfileEntry,
  ProfileList,
} from '#contract/microfinance/clients/client-profile.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { TanzanianPhoneField } from '#features/identity/phone-field.tsx';
import { propertyKinds, relationships } from '#features/microfinance/client-terms.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { mfCan } from '../../access.ts';
import { askEditReason } from '../../ask-reason.tsx';
import { errorAndReason, lendingData } from '../../lending-data.ts';
import { staffName } from '../../names.ts';

/**
 * List ties the list's name, its entries and the describe callback to one entry type. Values is
 * the shape of the add form, taken from blank, and it decides which fields the form callback may
 * use.
 */
interface EntryListProps<List extends ProfileList, Values> {
  clientId: string;
  list: List;
  entries: ProfileEntry<List>[] | undefined;
  title: string;
  /**
   * The title does double duty: it heads the row and names the entry in the prompt shown before
   * removal, so it should tell one entry from another.
   */
  describe: (entry: ProfileEntry<List>) => { title: string; detail: string };
  /**
   * The add dialog starts from these values, so a field that the form draws needs its key here
   * too.
   */
  blank: Values;
  form: (fields: Fields<Values>) => ComponentChildren;
}

/** One of the profile's lists, with the form that adds to it. */
function EntryList<List extends ProfileList, Values extends ProfileEntries[List]>(props: EntryListProps<List, Values>) {
  // A profile without this list gives undefined, and the empty default lets the card draw its
  // "Nothing recorded yet." text instead of failing on map.
  const { clientId, list, entries = [], title, describe } = props;
  // One permission governs both changes: without it the card gets neither the add button nor the
  // remove buttons, and the entries stay readable.
  const mayChange = mfCan('manage_clients');

  // The card's title is also the dialog's title. The promise is discarded with void because the
  // click handler has nothing to do after the dialog.
  const add = () =>
    void openFormDialog({
      title,
      initial: props.blank,
      // The form's values are posted as they stand, with no mapping in between, so the keys of
      // blank must be the names that the list's entries use.
      submit: (body) =>
        lendingData.call('POST /mf/clients/:clientId/profile/:list', { bare: true, params: { clientId, list }, body }),
      success: lang('Added.', 'Imeongezwa.'),
      failure: errorAndReason(),
      // Called through props because the form differs from list to list; the dialog supplies
      // fields that match blank.
      body: ({ fields }) => props.form(fields),
    });

  // Takes the entry's displayed title as well as its id, since the id alone would mean nothing to
  // the person asked for a reason.
  async function remove(entryId: string, name: string) {
    const editReason = await askEditReason(lang(`${name} (it will be removed)`, `${name} (itaondolewa)`));
    // Without a reason nothing is sent. This covers an empty answer as well as a missing one, and
    // the entry stays.
    if (!editReason) return;
    // Built outside the call, the object would have bare widened to boolean; as const keeps it the
    // literal true.
    const input = { bare: true, params: { clientId, list, entryId }, body: { editReason } } as const;
    await runRequest({
      request: () => lendingData.call('DELETE /mf/clients/:clientId/profile/:list/:entryId', input),
      success: lang('Removed.', 'Imeondolewa.'),
      failure: errorAndReason(),
    });
  }

  const addButton = (
    <Button size="small" icon={Plus} onClick={add}>
      {WORDS.add()}
    </Button>
  );
  return (
    <Card title={title} actions={mayChange && addButton}>
      <ShortList most={Infinity} empty={lang('Nothing recorded yet.', 'Bado hakuna kilichorekodiwa.')}>
        {entries.map((entry) => {
          // The id may be absent. It is needed both as the row's key and in the delete path, so it
          // is read once here.
          const { entryId } = entry;
          // Worked out once per entry, so the row and the removal prompt show the same title.
          const look = describe(entry);
          // Both conditions must hold: the permission, and an id to address the deletion with. An
          // entry without an id is still listed, but cannot be removed from here.
          const removeButton = mayChange && entryId && (
            <IconButton icon={Trash2} size="small" label={WORDS.remove()} onClick={() => remove(entryId, look.title)} />
          );
          // An undefined key counts as no key in Preact, so entries without an id are matched by
          // position between renders.
          return <Item key={entryId} {...look} trailing={removeButton} />;
        })}
      </ShortList>
    </Card>
  );
}

/**
 * Shared by the next of kin, dependants and references forms. It offers the same relationships
 * vocabulary that those lists use for their labels, so a chosen code reads back with the same
 * words.
 */
function RelationshipField({ field }: { field: Field<string> }) {
  return (
    <SelectField<string> label={lang('Relationship', 'Uhusiano')} options={relationships.options()} field={field} />
  );
}

/**
 * The form writes the number as phone, but an entry may carry it as phoneNumber, so the
 * description tries phone first. The ?? moves on only from null or undefined; an empty phone would
 * be kept. Names and phone are required, while address and ID number may stay empty.
 */
export function NextOfKinList({ client, nextOfKin }: FullProfile) {
  return (
    <EntryList
      clientId={client.clientId}
      list="nextOfKin"
      entries={nextOfKin}
      title={lang('Next of kin', 'Ndugu wa karibu')}
      describe={(kin) => ({
        title: `${kin.firstName} ${kin.lastName}`,
        detail: dotted(
          relationships.label(kin.relationship),
          formatPhone(kin.phone ?? kin.phoneNumber),
          kin.address,
          kin.nationalId,
        ),
      })}
      blank={{ firstName: '', lastName: '', relationship: 'spouse', phone: '', address: '', nationalId: '' }}
      form={(fields) => (
        <>
          <TextField label={lang('First name', 'Jina la kwanza')} required field={fields.firstName} />
          <TextField label={lang('Last name', 'Jina la mwisho')} required field={fields.lastName} />
          <RelationshipField field={fields.relationship} />
          <TanzanianPhoneField label={WORDS.phone()} required field={fields.phone} />
          <TextField label={WORDS.address()} field={fields.address} />
          <TextField label={lang('ID number', 'Namba ya kitambulisho')} field={fields.nationalId} />
        </>
      )}
    />
  );
}

/**
 * Only the name is required. The date of birth starts empty and may stay so, but the field's upper
 * limit is today. The relationship starts at child, which must remain a code in the relationships
 * vocabulary.
 */
export function Dependents({ client, dependents }: FullProfile) {
  return (
    <EntryList
      clientId={client.clientId}
      list="dependents"
      entries={dependents}
      title={lang('Dependants', 'Wategemezi')}
      describe={({ fullName, relationship, dateOfBirth }) => ({
        title: fullName,
        detail: dotted(relationships.label(relationship), formatCalendarDate(dateOfBirth)),
      })}
      blank={{ fullName: '', relationship: 'child', dateOfBirth: '' }}
      form={(fields) => (
        <>
          <TextField label={lang('Full name', 'Jina kamili')} required wide field={fields.fullName} />
          <RelationshipField field={fields.relationship} />
          <DateField label={lang('Date of birth', 'Tarehe ya kuzaliwa')} max={today()} field={fields.dateOfBirth} />
        </>
      )}
    />
  );
}

/**
 * The type is held as a propertyKinds code and turned into words for display. Only the description
 * is required, so an asset added without touching the amount is posted with a value of 0.
 */
export function Assets({ client, assets }: FullProfile) {
  return (
    <EntryList
      clientId={client.clientId}
      list="assets"
      entries={assets}
      title={lang('Assets', 'Mali')}
      describe={({ description, assetType, estimatedValue }) => ({
        title: description,
        detail: dotted(propertyKinds.label(assetType), formatMoney(estimatedValue)),
      })}
      blank={{ description: '', assetType: 'business_stock', estimatedValue: 0 }}
      form={(fields) => (
        <>
          <TextField label={WORDS.description()} required wide field={fields.description} />
          <SelectField<string> label={WORDS.type()} options={propertyKinds.options()} field={fields.assetType} />
          <MoneyField label={lang('Estimated value', 'Thamani iliyokadiriwa')} field={fields.estimatedValue} />
        </>
      )}
    />
  );
}

/**
 * The per-month suffix is joined on only when the monthly payment is not zero or missing. A debt
 * of 500000 repaid at 50000 is described by both amounts, the second ending in "/mo".
 */
export function Liabilities({ client, liabilities }: FullProfile) {
  return (
    <EntryList
      clientId={client.clientId}
      list="liabilities"
      entries={liabilities}
      title={lang('Liabilities', 'Madeni')}
      describe={({ creditor, outstandingAmount, monthlyPayment }) => ({
        title: creditor,
        detail: dotted(
          formatMoney(outstandingAmount),
          monthlyPayment && formatMoney(monthlyPayment) + lang('/mo', '/mwezi'),
        ),
      })}
      blank={{ creditor: '', outstandingAmount: 0, monthlyPayment: 0 }}
      form={(fields) => (
        <>
          <TextField label={lang('Owed to', 'Anadaiwa na')} required wide field={fields.creditor} />
          <MoneyField label={WORDS.balance()} field={fields.outstandingAmount} />
          <MoneyField label={lang('Monthly payment', 'Malipo ya mwezi')} field={fields.monthlyPayment} />
        </>
      )}
    />
  );
}

/**
 * The keys are the codes held in visitType, and each pair gives the English and Swahili words. The
 * add form starts at business, so renaming that key means changing the starting value as well.
 */
const visitKinds = vocabulary({
  business: ['Business visit', 'Ziara ya biashara'],
  home: ['Home visit', 'Ziara ya nyumbani'],
  follow_up: ['Follow-up', 'Ufuatiliaji'],
});

/**
 * The comparison takes the second visit before the first, which reverses inOrder and is meant to
 * put the latest visit on top. Sorting with toSorted works on a copy, so the profile's own array
 * keeps its order, and a missing list passes through as undefined. A new visit starts at today,
 * which is also the latest date the field allows.
 */
export function Visits({ client, visits }: FullProfile) {
  return (
    <EntryList
      clientId={client.clientId}
      list="visits"
      entries={visits?.toSorted((first, second) => inOrder(second.visitDate, first.visitDate))}
      title={lang('Field visits', 'Ziara')}
      describe={({ visitType, visitDate, findings, createdByUserId }) => ({
        title: dotted(visitKinds.label(visitType), formatCalendarDate(visitDate)),
        detail: dotted(findings, staffName(createdByUserId)),
      })}
      blank={{ visitDate: today(), visitType: 'business', findings: '' }}
      form={(fields) => (
        <>
          <DateField label={WORDS.date()} required max={today()} field={fields.visitDate} />
          <SelectField<string> label={WORDS.type()} options={visitKinds.options()} field={fields.visitType} />
          <TextAreaField label={lang('Findings', 'Yaliyoonekana')} required field={fields.findings} />
        </>
      )}
    />
  );
}

/**
 * The number is kept as phoneNumber here, while the next of kin form uses phone; the key must
 * agree in the starting values, the form and the description. What the referee said is optional,
 * unlike the findings of a visit.
 */
export function References({ client, characterReferences }: FullProfile) {
  return (
    <EntryList
      clientId={client.clientId}
      list="characterReferences"
      entries={characterReferences}
      title={lang('Character references', 'Wadhamini wa tabia')}
      describe={({ fullName, relationship, phoneNumber, comments }) => ({
        title: fullName,
        detail: dotted(relationships.label(relationship), formatPhone(phoneNumber), comments),
      })}
      blank={{ fullName: '', relationship: 'local_leader', phoneNumber: '', comments: '' }}
      form={(fields) => (
        <>
          <TextField label={lang('Full name', 'Jina kamili')} required wide field={fields.fullName} />
          <RelationshipField field={fields.relationship} />
          <TanzanianPhoneField label={WORDS.phone()} required field={fields.phoneNumber} />
          <TextAreaField label={lang('What they said', 'Alichosema')} field={fields.comments} />
        </>
      )}
    />
  );
}
