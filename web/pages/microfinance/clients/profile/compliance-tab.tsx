/*
 * Shows and edits a client's compliance details: screening, consents, standing order, KYC review
 * and custom fields. There are two separate ways of saving. The main form collects its values and
 * sends them together with a reason, while custom fields are added and removed at once, each
 * change applied to a freshly read list. `useStoredValues` keeps the main form in step when the
 * record changes while it is open.
 */
import { Plus, Trash2 } from 'lucide-preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import { calendarDay } from '#contract/calendar-day.ts';
import type { ClientChanges } from '#contract/microfinance/clients/client-requests.ts';
import type { Client, ComplianceCustomField } from '#contract/microfinance/clients/client.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { clearableTexts, textsOf } from '#features/microfinance/form-values.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { mfCan } from '../../access.ts';
import { askEditReason, withEditReason } from '../../ask-reason.tsx';
import { errorAndReason, lendingData, readClient } from '../../lending-data.ts';

/**
 * The limit in characters for a key derived from a custom field's label. The label itself is
 * stored in full.
 */
const LONGEST_KEY = 40;

/**
 * The fields edited as dates. `complianceValues` reduces these to a calendar day, so a new date
 * field belongs here and not just in `TEXTS`.
 */
const DAYS = [
  'bankStandingOrderEffectiveDate',
  'amlLastCheckedAt',
  'sanctionsScreenedAt',
  'crbConsentAt',
  'dataPrivacyConsentAt',
  'kycReviewedAt',
] as const;
/**
 * Everything the form holds as text, dates included. The same list is used for reading and for
 * saving, so a name missing here would be neither loaded nor cleared.
 */
const TEXTS = [
  ...DAYS,
  'bankStandingOrderStatus',
  'amlStatus',
  'sanctionsScreenedList',
  'sourceOfFunds',
  'kycReviewedBy',
] as const;

/**
 * The empty key is the choice for a client with nothing recorded, and so matches an empty form
 * value.
 */
const standingOrders = vocabulary({
  '': ['None', 'Hakuna'],
  pending: ['Requested', 'Imeombwa'],
  active: ['Active', 'Hai'],
  cancelled: ['Cancelled', 'Imesitishwa'],
});

const amlStatuses = vocabulary({
  '': ['Not checked', 'Haijakaguliwa'],
  clear: ['Clear', 'Hakuna shaka'],
  under_review: ['Under review', 'Inakaguliwa'],
  flagged: ['Flagged', 'Ina shaka'],
});

/**
 * Callers send just the fields they mean to change: the form leaves out the custom fields, and a
 * custom field change leaves out the form's values.
 */
function saveClient({ clientId }: Client, body: ClientChanges) {
  return lendingData.call('PUT /mf/clients/:clientId', { bare: true, params: { clientId }, body });
}

/** Changes the list as it is stored now, so that what a colleague added meanwhile is kept. */
async function changeCustomFields(
  client: Client,
  change: (stored: ComplianceCustomField[]) => ComplianceCustomField[],
  editReason?: string,
) {
  // `reload` goes past the browser's cache, as an old list would undo a colleague's change when
  // written back. If this read fails, its result is returned and nothing is written.
  const current = await lendingData.call('GET /mf/clients/:clientId', { bare: true, params: client, cache: 'reload' });
  if (!current.ok) return current;
  return saveClient(client, { complianceCustomFields: change(current.data.complianceCustomFields ?? []), editReason });
}

/**
 * The key alone does not identify a field, because different labels can give the same one: `Tax
 * ID` and `Tax-ID` both become `tax_id`. The time of the entry tells them apart.
 */
const isSameField = (one: ComplianceCustomField, other: ComplianceCustomField) =>
  one.key === other.key && one.updatedAt === other.updatedAt;

function addCustomField(client: Client) {
  // Taken when the dialog opens, not on submit, so a second try from the same dialog carries the
  // same `updatedAt`.
  const stamp = { updatedAt: new Date().toISOString(), updatedBy: actor.value?.email || actor.value?.userId || '' };
  return openFormDialog({
    title: lang('Custom field', 'Sehemu maalum'),
    size: 'small',
    initial: { label: '', value: '' },
    submit({ label, value }) {
      // Each run of other characters becomes one underscore, then the result is cut: `Tax ID No.
      // 2` gives `tax_id_no_2`. Letters outside a to z are replaced as well, so a label without
      // any Latin letter or digit ends up as `_`.
      const key = label
        .toLowerCase()
        .replaceAll(/[^a-z0-9]+/g, '_')
        .slice(0, LONGEST_KEY);
      const added = { key, label: label.trim(), value: value.trim(), ...stamp };
      // Filtering first makes a retry harmless: if the earlier try was stored although its answer
      // was lost, the entry is replaced instead of doubled. This holds as long as the label still
      // gives the same key.
      return changeCustomFields(client, (stored) => [...stored.filter((field) => !isSameField(field, added)), added]);
    },
    success: lang('Added.', 'Imeongezwa.'),
    failure: errorAndReason(),
    body: ({ fields }) => (
      <>
        <TextField
          label={lang('Label', 'Jina la sehemu')}
          required={lang('Field label is required.', 'Jina la sehemu linahitajika.')}
          field={fields.label}
        />
        <TextField label={lang('Value', 'Thamani')} field={fields.value} />
      </>
    ),
  });
}

async function removeCustomField(client: Client, shown: ComplianceCustomField) {
  const reason = await askEditReason(
    lang('this compliance field (it will be removed)', 'sehemu hii ya uzingatiaji (itaondolewa)'),
  );
  // Without a reason nothing is removed, so closing the question also serves as the way to cancel.
  if (!reason) return;
  await runRequest({
    // `shown` comes from the screen, but the filter runs on the list read just before. If a
    // colleague has already removed the field, the rest of the list is written back as it was.
    request: () => changeCustomFields(client, (stored) => stored.filter((field) => !isSameField(field, shown)), reason),
    success: lang('Removed.', 'Imeondolewa.'),
    failure: errorAndReason(),
  });
}

/**
 * Reads from the client record and not from the form, so a change appears here once the record has
 * been loaded again. Without the permission the list stays visible, but the buttons to add and
 * remove are left out.
 */
function CustomFields({ client }: { client: Client }) {
  const mayChange = mfCan('manage_clients');
  const add = (
    <Button size="small" icon={Plus} onClick={() => void addCustomField(client)}>
      {WORDS.add()}
    </Button>
  );
  return (
    <Card title={lang('Custom fields', 'Sehemu maalum')} actions={mayChange && add}>
      <ShortList most={Infinity} empty={lang('Nothing recorded yet.', 'Bado hakuna kilichorekodiwa.')}>
        {(client.complianceCustomFields ?? []).map((field) => (
          <Item
            title={field.label}
            detail={field.value}
            trailing={
              mayChange && (
                <IconButton
                  icon={Trash2}
                  size="small"
                  label={WORDS.remove()}
                  onClick={() => removeCustomField(client, field)}
                />
              )
            }
          />
        ))}
      </ShortList>
    </Card>
  );
}

/**
 * Gives the record the shape of the form. `editedRecord` uses the same conversion, so stored and
 * edited values can be compared like for like. A missing or null flag counts as not given, because
 * just a real `true` ticks the box.
 */
function complianceValues(client: Client) {
  const texts = textsOf(TEXTS, client);
  for (const name of DAYS) texts[name] = calendarDay(texts[name]);
  return {
    ...texts,
    isPep: client.isPep === true,
    crbConsentGiven: client.crbConsentGiven === true,
    dataPrivacyConsentGiven: client.dataPrivacyConsentGiven === true,
  };
}

/**
 * The record changes under the form when its KYC is approved above, or by a colleague. What was not edited here then
 * follows, so that a save brings no old value back.
 */
function useStoredValues<Values extends object>(form: FormState<Values>, stored: Values): void {
  // The stored values the form was last brought in line with. They are the yardstick for telling
  // what the user has edited since.
  const shown = useRef(stored);
  // `stored` is a new object on every render, so the effect depends on its text instead and runs
  // just when the content changes.
  const print = JSON.stringify(stored);
  useEffect(() => {
    const { values } = form;
    const before = shown.current;
    shown.current = stored;
    // The form already shows the stored values, as on first display or after its own save. `shown`
    // has been moved on before this return, so the next change is still measured against the right
    // values.
    if (JSON.stringify(values) === print) return;
    const edits: Partial<Values> = {};
    // Suppose the user typed a source of funds while a colleague set `amlStatus` from empty to
    // `clear`. The source differs from `before` and is kept as an edit; `amlStatus` still equals
    // `before`, so it takes the new value. If both changed the same field, the user's entry wins.
    for (const name in before) if (form.dirty.value && values[name] !== before[name]) edits[name] = values[name];
    // The order matters: resetting after the edits were put in would wipe them.
    form.reset(stored);
    form.set(edits);
  }, [print]);
}

export function ComplianceTab({ client }: { client: Client }) {
  const disabled = !mfCan('manage_clients');
  const stored = complianceValues(client);
  // The initializer runs once, so the form keeps the same `submit` across renders. It holds on to
  // the client of the first render, which is enough because `saveClient` takes just the id from
  // it. In the body `clearableTexts` comes after the raw values, so its version of the texts is
  // the one sent.
  const [submit] = useState(() =>
    withEditReason(
      lang("the client's compliance details", 'taarifa za uzingatiaji za mteja'),
      (values: ReturnType<typeof complianceValues>, editReason) =>
        saveClient(client, { ...values, ...clearableTexts(TEXTS, values), editReason }),
    ),
  );
  const form = useForm({
    initial: stored,
    record: editedRecord(readClient, 'clientId', client, complianceValues),
    submit,
    onSaved: () => toast(lang('Compliance saved.', 'Uzingatiaji umehifadhiwa.')),
    failure: errorAndReason(),
  });
  // Must come after `useForm`, whose state it resets. It gets the values of this render, while
  // `initial` above covers the first display.
  useStoredValues(form, stored);
  const { fields } = form;

  // Without the permission the fields are disabled and a null footer replaces the usual one;
  // undefined leaves the form's default. The custom fields stand outside the form because they
  // save by themselves, so adding one does not submit unfinished edits above.
  return (
    <>
      <Form form={form} columns={1} footer={disabled ? null : undefined}>
        <FieldSet legend={lang('Screening', 'Uchunguzi')} columns={3} disabled={disabled}>
          <SelectField<string>
            label={lang('AML status', 'Hali ya AML')}
            options={amlStatuses.options()}
            field={fields.amlStatus}
          />
          <DateField label={lang('AML last checked', 'AML ilikaguliwa')} field={fields.amlLastCheckedAt} />
          <TextField label={lang('Source of funds', 'Chanzo cha fedha')} field={fields.sourceOfFunds} />
          <DateField
            label={lang('Sanctions screened on', 'Vikwazo vilichunguzwa')}
            field={fields.sanctionsScreenedAt}
          />
          <TextField label={lang('Lists screened', 'Orodha zilizochunguzwa')} field={fields.sanctionsScreenedList} />
          <CheckboxField
            label={lang('Politically exposed person', 'Mtu mwenye wadhifa wa kisiasa')}
            field={fields.isPep}
          />
        </FieldSet>
        <FieldSet legend={lang('Consents', 'Ridhaa')} disabled={disabled}>
          <CheckboxField
            label={lang('Consents to credit bureau checks', 'Ameridhia ukaguzi wa CRB')}
            field={fields.crbConsentGiven}
          />
          <CheckboxField
            label={lang('Consents to the use of their data', 'Ameridhia matumizi ya taarifa zake')}
            field={fields.dataPrivacyConsentGiven}
          />
          <DateField label={lang('Bureau consent given on', 'Ridhaa ya CRB ilitolewa')} field={fields.crbConsentAt} />
          <DateField
            label={lang('Data consent given on', 'Ridhaa ya taarifa ilitolewa')}
            field={fields.dataPrivacyConsentAt}
          />
        </FieldSet>
        <FieldSet
          legend={lang('Standing order and KYC review', 'Agizo la kudumu na mapitio ya KYC')}
          columns={4}
          disabled={disabled}
        >
          <SelectField<string>
            label={lang('Standing order', 'Agizo la kudumu')}
            options={standingOrders.options()}
            field={fields.bankStandingOrderStatus}
          />
          <DateField label={lang('In force from', 'Linaanza')} field={fields.bankStandingOrderEffectiveDate} />
          <DateField label={lang('KYC reviewed on', 'KYC ilipitiwa')} field={fields.kycReviewedAt} />
          <TextField label={lang('Reviewed by', 'Imepitiwa na')} field={fields.kycReviewedBy} />
        </FieldSet>
      </Form>
      <CustomFields client={client} />
    </>
  );
}
