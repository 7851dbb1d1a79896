/*
 * Opens the dialogs that ask for an edit, ask for a cancellation, or decide a waiting request.
 * Before any of them opens, the register is consulted, so that a record with a pending request
 * gets no second one and a settled request is not decided again. In the edit dialog, `patchOf`
 * reduces the typed values to a patch, which feeds the preview, the notices about growers' money
 * and finally the request body. While that form is open, `current` holds the record as last read,
 * and the fields and the patch are worked out against it.
 */
import { signal, useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { type Details, type ManufacturingAction, subjectOf } from '#contract/manufacturing/action.ts';
import type { Amendment, Decision } from '#contract/manufacturing/amendment.ts';
import { DELIVERY_TYPES } from '#contract/manufacturing/coffee/chain.ts';
import { ACCOUNT_TYPES, ADVANCE, advancesOwed, farmerOf } from '#contract/manufacturing/coffee/growers.ts';
import { correctedChain, outrightAmount } from '#contract/manufacturing/coffee/weight-chain.ts';
import { isSentToFleet } from '#contract/manufacturing/crushing/chain.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { rateProblem } from '#features/currency/document-currency-fields.tsx';
import { filedWords } from '#features/fiscal-capture/filed-words.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { actionFailureText, readFrom } from '#features/manufacturing-records/action-data.ts';
import { amendmentRefusals, applyFailed, sentForApproval } from '#features/manufacturing-records/amendment-words.ts';
import { ItemRowsField } from '#features/manufacturing-records/item-rows-field.tsx';
import { currencyOf, moneyText } from '#features/manufacturing-records/record-money.ts';
import { unitProblem } from '#features/manufacturing-records/stock-units.ts';
import { LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { lessAdvances } from '../coffee/frame/advances-due.ts';
import { settingsStore } from '../coffee/frame/works.ts';
import { fleetCopyOf, fleetTabOf } from '../crushing/fleet/fleet-copy.ts';
import { StockedRowsField } from '../forms/items-editor.tsx';
import type { FormField } from '../forms/plain-form.ts';
import { choicesFor } from '../history/detail-words.ts';
import { typeLabel } from '../history/feed.ts';
import { ChangeRows, stopsCounting } from './change-rows.tsx';
import {
  actionFields,
  type EditableField,
  type Edits,
  emptyFields,
  firstEdits,
  followingTexts,
  keysTogether,
  orderFields,
  patchOf,
  recountedRows,
  relinkedRows,
  rowsIn,
  textIn,
  valueText,
} from './correction-patch.ts';
import { formFieldsOf } from './form-fields.ts';
import { idOf, isAction, pendingByTarget, policy, register, type Target } from './register.ts';

const LONGEST_SHOWN_VALUE = 200;
/**
 * Items on these types get the stock-aware editor, and their patch passes through
 * `withInventoryLinks` before it is sent.
 */
const STOCK_MOVING_TYPES = new Set(['stock-receive', 'material-issue']);

/**
 * A success passes through untouched and a failure becomes text. `apply_failed` is worded apart
 * from the other refusals because its detail comes from the server's own message, placed after a
 * fixed opening.
 */
function worded<Data>(result: Result<Data>): Result<Data> | string {
  if (result.ok) return result;
  if (result.data.error === 'apply_failed')
    return failureText(result, { opening: `${applyFailed()} `, order: ['message'], fallback: '' });
  return actionFailureText(result, amendmentRefusals());
}

/**
 * The length is taken after trimming, so spaces don't help to reach the minimum. With a minimum of
 * 10, `  typo  ` counts as 4 and is too short, while a blank reason is reported as required.
 */
function reasonProblem(reason: string): string | false {
  const { length } = reason.trim();
  return (
    length < policy.value.reasonMinLength && amendmentRefusals()[length > 0 ? 'reason_too_short' : 'reason_required']
  );
}

function ReasonField({ field }: { field: Field<string> }) {
  const hint = policy.value.approvalRequired && lang('This may wait for approval.', 'Hili linaweza kusubiri idhini.');
  return <TextAreaField id="mfAmendReason" label={WORDS.reason()} field={field} rows={2} hint={hint} required />;
}

const nameOf = (target: Target) =>
  isAction(target)
    ? dotted(typeLabel(target.actionType), subjectOf({ details: target.details }))
    : dotted(target.orderNumber, target.productName);

/**
 * The check stays outside `FleetCopy`, so that the lookup in its effect starts only for records
 * that were sent to the fleet.
 */
function FleetCopyNotice({ target }: { target: Target }) {
  return isAction(target) && isSentToFleet(target) ? <FleetCopy record={target} /> : null;
}

function FleetCopy({ record }: { record: ManufacturingAction }) {
  // The link works from the first render with the general tab and moves to the record's own
  // address once `fleetCopyOf` has answered.
  const address = useSignal(fleetTabOf(record));
  useEffect(() => void fleetCopyOf(record).then((found) => (address.value = found)), []);
  return (
    <Notice tone="warning">
      {lang(
        'Tarvolt has its own copy of this record, and Accounting any expense of it. Correct those as well.',
        'Tarvolt ina nakala yake ya rekodi hii, na Uhasibu una gharama yake kama ipo. Rekebisha hizo pia.',
      )}{' '}
      <LinkButton newTab size="small" variant="link" href={address.value}>
        {lang('Open it in Tarvolt', 'Ifungue kwenye Tarvolt')}
      </LinkButton>
    </Notice>
  );
}

/** Comes while the reason is typed. */
function FiledNotice({ type, id }: { type: string; id: string }) {
  // Stays undefined while the read runs, when it fails and when the record has no filed receipt.
  // In all three cases the notice is simply absent and the form remains usable.
  const filed = useSignal<ManufacturingAction['filedReceipt']>(undefined);
  async function read() {
    const found = await companyData.call('GET /manufacturing/actions', { query: { type, id } });
    if (found.ok) filed.value = found.data.actions?.find(({ actionId }) => actionId === id)?.filedReceipt;
  }
  // Runs once when the notice mounts. `void` keeps the promise from being returned to `useEffect`,
  // which expects a cleanup function or nothing.
  useEffect(() => void read(), []);
  if (!filed.value) return null;
  const { invoice, amount } = filed.value;
  return <Notice tone="warning">{filedWords(formatMoney(amount), invoice)}</Notice>;
}

/**
 * Requests for an edit and for a cancellation name their record through this one helper, so the
 * two cannot disagree on the kind or the id.
 */
const addressOf = (target: Target) =>
  ({ targetKind: isAction(target) ? 'action' : 'production-order', targetId: idOf(target) }) as const;

/**
 * The pending requests are looked up only after the register has loaded. The user is told why
 * here, so callers just stop when the answer is false.
 */
async function isFreeToAmend(target: Target): Promise<boolean> {
  await register.load();
  const isWaiting = pendingByTarget.value.has(idOf(target));
  if (isWaiting) toast(amendmentRefusals().amendment_pending, 'error');
  return !isWaiting;
}

/**
 * The reason shares one form with the record's fields. `submit` takes it out before the patch is
 * built, so it is sent beside the patch and not inside it.
 */
interface Values extends Edits {
  reason: string;
}

interface EditControlProps {
  of: EditableField;
  form: FormState<Values>;
  target: Target;
}

/** One box of the form. A field that came with another choice has no value yet. */
function boxOf<Value extends Edits[string]>(
  { fields }: FormState<Values>,
  key: string,
  read: (value: Edits[string] | undefined) => Value,
): Field<Value> {
  // The value is an accessor, not a copy, so a control built from this box reads and writes the
  // form's own field.
  return {
    name: key,
    get value() {
      return read(fields[key]?.value);
    },
    set value(changed) {
      // A write to a key for which the form has no field is dropped without an error.
      const box = fields[key];
      if (box) box.value = changed;
    },
  };
}

/**
 * The order of the checks decides the control. Read-only fields and item rows come first, then
 * choices, and only then the plain type, so a field with choices gets a select even if its type is
 * `number` or `date`.
 */
function EditControl({ of: { key, type, stored, label, options, isSuggested, hint }, form, target }: EditControlProps) {
  const text = boxOf(form, key, textIn);
  if (type === 'readonly')
    return <Facts facts={[{ label, value: valueText(stored, key).slice(0, LONGEST_SHOWN_VALUE), wide: true }]} />;
  if (type === 'items') {
    const rows = boxOf(form, key, rowsIn);
    const hint =
      rows.value.length === 0 ? lang('No items on this record.', 'Hakuna vitu kwenye rekodi hii.') : undefined;
    const type = isAction(target) ? target.actionType : '';
    // The same rows editor serves both stock-moving types, but costs are asked for only on
    // `stock-receive`.
    if (STOCK_MOVING_TYPES.has(type))
      return <StockedRowsField label={label} field={rows} hint={hint} hasCosts={type === 'stock-receive'} isStored />;
    return <ItemRowsField label={label} field={rows} hint={hint} addLabel={lang('Add item', 'Ongeza kitu')} />;
  }
  if (options && isSuggested) return <SuggestField label={label} field={text} options={options} />;
  // The field's own options win; otherwise the key and the stored value decide whether there is a
  // list to choose from.
  const choices = options ?? choicesFor(key, stored);
  if (choices) return <SelectField<string> label={label} field={text} options={choices} />;
  if (type === 'date') return <DateField label={label} field={text} />;
  if (type === 'textarea') return <TextAreaField label={label} field={text} rows={2} />;
  if (type !== 'number') return <TextField label={label} field={text} hint={hint} />;
  // Typing in one number can rewrite the texts that follow from it. The new text is laid over
  // `form.values`, so the followers are computed from what was just typed, whether or not the form
  // holds it yet. Orders have no such followers.
  function fillIn(typed: string) {
    if (isAction(target)) form.set(followingTexts(target, key, { ...form.values, [key]: typed }));
  }
  return <TextField label={label} field={text} inputMode="decimal" onChange={fillIn} />;
}

/** A delivery's payment follows its weight and its price. */
function GrowerPay({ target, patch }: { target: Target; patch: Details }) {
  // Also keeps orders away from `details`, which only actions are read for here.
  if (!isAction(target) || !DELIVERY_TYPES.includes(target.actionType)) return null;
  const { details } = target;
  const after = { ...details, ...patch };
  // The net weight is worked out again from the corrected details, since changing another weight
  // can alter it. Below, that result replaces the `Net kg` in `after`, so the new amount doesn't
  // rest on the old weight.
  const { net } = correctedChain(settingsStore.resource.data ?? {}, details, after);
  const [was, is] = [outrightAmount(details), outrightAmount({ ...after, 'Net kg': net })];
  // A correction that leaves the payable amount as it was, such as one to a remark, adds no row.
  if (was === is) return null;
  const label = lang('Payable to the grower, before advances', 'Malipo ya mkulima, kabla ya kukata mikopo');
  const [wasText, isText] = [was, is].map((amount) => moneyText(amount, currencyOf(after)));
  // A price that comes later is a payment of today.
  const handed = was === 0 && lessAdvances(advancesOwed(growersRecords.data ?? []), farmerOf(after), is, after);
  return (
    <Facts facts={[{ label, value: `${wasText} → ${isText}`, wide: true }, handed && { ...handed, wide: true }]} />
  );
}

/**
 * Shared by `GrowerPay` and `KeptBack`, which read its data without waiting. `loadKeptBack` must
 * therefore have run before a dialog opens; data that isn't there counts as no records.
 */
const growersRecords = readFrom(ACCOUNT_TYPES, (records) => records);

/**
 * Other types yield an empty object and not `undefined`, because `openRecordVoid` takes a falsy
 * answer as a sign to stop.
 */
const loadKeptBack = async (target: Target) =>
  isAction(target) && ACCOUNT_TYPES.includes(target.actionType) ? growersRecords.reload() : {};

/** What payments have kept back for an advance that was less, or another grower's, is due to the grower again. */
function KeptBack({ target, patch }: { target: Target; patch?: Details }) {
  if (!isAction(target) || target.actionType !== ADVANCE) return null;
  // The stored version of this advance is taken out before the corrected one is put in, or it
  // would be counted twice. Without a patch nothing is put back, which is the state after a
  // cancellation.
  const others = (growersRecords.data ?? []).filter(({ actionId }) => actionId !== target.actionId);
  const corrected = patch ? [{ ...target, details: { ...target.details, ...patch } }] : [];
  // Taken from the stored details, not the patch: when an advance moves to another grower, the
  // first one is the person from whom too much was kept back.
  const farmer = farmerOf(target.details);
  // A negative balance means more was kept back than advanced, so the sign is turned. If 30,000
  // was kept back and the only advance is corrected from 50,000 to 20,000, the balance is -10,000
  // and 10,000 is due. Cancelling that advance would make it 30,000.
  const due = -(advancesOwed([...others, ...corrected]).get(nameKey(farmer)) ?? 0);
  if (due <= 0) return null;
  const amount = moneyText(due);
  return (
    <Notice tone="warning">
      {lang(
        `${amount} too much was kept back from ${farmer}. Pay it out now: the last payment will include it.`,
        `${farmer} alikatwa ${amount} zaidi. Mlipe sasa: malipo yake ya mwisho yatajumuisha kiasi hicho.`,
      )}
    </Notice>
  );
}

function Preview({ editable, edits, target }: { editable: EditableField[]; edits: Edits; target: Target }) {
  const patch = patchOf(editable, edits);
  // A value picked from a list is shown by its label, as in the form. Values without a matching
  // option pass through unchanged.
  const inWords = ({ options }: EditableField, value: unknown) =>
    options?.find((option) => option.value === value)?.label ?? value;
  // Tests for the key and not for a truthy value, so a field that was emptied still appears as a
  // change.
  const changes = editable
    .filter(({ key }) => key in patch)
    .map((field) => ({
      field: field.label,
      before: inWords(field, field.stored),
      after: inWords(field, patch[field.key]),
    }));
  return (
    <Notice id="mfAmendDiff" tone={changes.length > 0 ? 'info' : 'neutral'}>
      {changes.length > 0 ? (
        <Stack gap="small">
          <ChangeRows changes={changes} />
          <GrowerPay target={target} patch={patch} />
        </Stack>
      ) : (
        lang('No changes yet — edit a field above.', 'Hakuna mabadiliko bado — hariri sehemu hapo juu.')
      )}
    </Notice>
  );
}

/** A text says why the items cannot move the stock. */
async function withInventoryLinks(target: Target, patch: Details): Promise<Details | string> {
  // Without changed items, or for a type that moves no stock, the patch goes back untouched and
  // the inventory isn't loaded.
  if (!patch.items || !isAction(target) || !STOCK_MOVING_TYPES.has(target.actionType)) return patch;
  const stock = await inventory.load();
  if (!stock.ok) return actionFailureText(stock);
  const { items } = target.details;
  // The units are checked on the recounted rows before any link is made. A problem is returned in
  // place of the patch, so `submit` can show it and send nothing.
  const problem = unitProblem(recountedRows(items, patch.items), stock.data);
  return problem ?? { ...patch, items: relinkedRows(items, patch.items, stock.data) };
}

/** A record in shillings holds the rate 1, which is no rate for the foreign currency that it should have named. */
function rateProblemOf(target: Target, patch: Details): string | undefined {
  if (!isAction(target) || currencyOf(target.details) !== BASE_CURRENCY) return undefined;
  // A rate left at 1 is not a change and so is missing from the patch. A patch with only
  // `Currency` set to USD is therefore checked, while one that also brings `Exchange rate` passes
  // here.
  if (!('Currency' in patch) || 'Exchange rate' in patch) return undefined;
  // The rate is given as 0 to stand for none, so the stored 1 can't pass as a real rate.
  return rateProblem({ currencyCode: currencyOf(patch), exchangeRate: 0 });
}

/** The fields that can be corrected. A choice may bring more, as a delivery that is bought after all asks for its price. */
function editableIn(target: Target, askedOf: (details: Details) => FormField[], edits?: Edits): EditableField[] {
  // An order's fields are fixed, so neither the edits nor `askedOf` play a part.
  if (!isAction(target)) return orderFields(target);
  const { details } = target;
  const held = actionFields(target);
  // Values typed into fields that an earlier choice brought in. The record has no such keys, so
  // they are gathered separately from the changes to fields it holds.
  const added = Object.entries(edits ?? {}).filter(([key]) => !(key in details));
  const changes = edits ? patchOf(held, edits) : {};
  // The form is asked again with the details as they would be after the edits. `changes` is spread
  // last, so a corrected choice wins over the stored one and can bring in or take away further
  // fields.
  const asked = askedOf({ ...details, ...Object.fromEntries(added), ...changes });
  // A hint is shown only beside a field whose value has changed; untouched fields stay plain.
  const hintOf = (key: string) => (key in changes ? asked.find((field) => field.key === key)?.hint : undefined);
  return [...held.map((field) => ({ ...field, hint: hintOf(field.key) })), ...emptyFields(target, asked)];
}

/** The record as it stands now. Where a server doesn't list it, the correction itself is refused if it is gone. */
async function readNow(target: Target): Promise<Result<Target>> {
  const id = idOf(target);
  // Actions are asked for by type and id, but orders come as a whole list. The match by id below
  // serves both.
  const found: Result<Target[]> = isAction(target)
    ? mapResult(
        await companyData.call('GET /manufacturing/actions', { query: { type: target.actionType, id } }),
        ({ actions = [] }) => actions,
      )
    : mapResult(await companyData.call('GET /manufacturing/orders'), ({ orders = [] }) => orders);
  return mapResult(found, (records) => records.find((record) => idOf(record) === id) ?? target);
}

/**
 * The order matters: first the pending check, then the loading, then the dialog. Loading for a
 * record that can't be amended would be wasted, and the form reads the loaded data without waiting
 * for it.
 */
export async function openRecordEdit(target: Target): Promise<void> {
  if (!(await forDialog(isFreeToAmend(target)))) return;
  // What a delivery is paid follows the works' rules.
  const isDelivery = isAction(target) && DELIVERY_TYPES.includes(target.actionType);
  // An order has no action form behind it, so it gets a function that asks for no fields. This
  // lets `editableIn` be called alike for both kinds of record.
  const read = await forDialog(
    Promise.all([
      isAction(target) ? formFieldsOf(target) : () => [],
      isDelivery && settingsStore.resource.load(),
      loadKeptBack(target),
    ]),
  );
  if (!read) return;
  const [askedOf] = read;
  /** A colleague may correct it while the form is open. */
  const current = signal(target);
  // Reads `current` on every call, so fields and patches follow a newer version of the record as
  // soon as `readAgain` has stored it.
  const editableWith = (edits: Edits) => editableIn(current.value, askedOf, edits);
  const valuesOf = (record: Target): Values => ({ ...firstEdits(editableIn(record, askedOf)), reason: '' });
  // Item lists are picked out because their rows need `valueText` before they can be put in words.
  const lists = editableIn(target, askedOf).filter(({ type }) => type === 'items');
  // A failed read leaves `current` as it was, and the result is still returned so that the caller
  // learns of the failure.
  async function readAgain() {
    const found = await readNow(target);
    if (found.ok) current.value = found.data;
    return found;
  }

  void openFormDialog<Values, { applied?: boolean }>({
    title: lang('Correct record', 'Rekebisha rekodi'),
    description: nameOf(target),
    size: 'large',
    initial: valuesOf(target),
    record: editedRecord(readAgain, idOf, target, valuesOf, {
      together: isAction(target) ? keysTogether(target) : [],
      inWords: Object.fromEntries(lists.map(({ key }) => [key, (rows: unknown) => valueText(rows, key)])),
    }),
    validate: ({ reason }) => ({ reason: reasonProblem(reason) }),
    async submit({ reason, ...edits }) {
      // Compared with the record as last read, so a value that a colleague has already stored is
      // not sent again.
      const patch = patchOf(editableWith(edits), edits);
      if (Object.keys(patch).length === 0) {
        // Tells two empty patches apart by comparing with the record as it was opened. If it
        // opened at 100, the user typed 120 and a colleague saved 120 meanwhile, the wish is
        // already fulfilled and counts as applied. If nothing differs from the opened record
        // either, the user changed nothing and is told so.
        const isStored = Object.keys(patchOf(editableIn(target, askedOf, edits), edits)).length > 0;
        return isStored ? succeed({ applied: true }) : amendmentRefusals().no_changes;
      }
      // Comes before the inventory step, so a missing rate is reported without loading the stock.
      const problem = rateProblemOf(current.value, patch);
      if (problem) return problem;
      const linked = await withInventoryLinks(current.value, patch);
      if (typeof linked === 'string') return linked;
      const body = { ...addressOf(target), changeKind: 'edit', patch: linked, reason: reason.trim() } as const;
      return worded(await companyData.call('POST /manufacturing/amendments', { body }));
    },
    // `applied` separates a correction that took effect at once from one that now waits for
    // approval.
    success: ({ applied }) =>
      applied ? lang('Correction saved and logged.', 'Marekebisho yamehifadhiwa na kurekodiwa.') : sentForApproval(),
    body(form) {
      const { fields, values } = form;
      // Worked out from the values on each render, so choosing an option can add fields to the
      // form at once. Controls, preview and the notice on advances share this one list and can't
      // show different states.
      const editable = editableWith(values);
      const record = current.value;
      return (
        <>
          {editable.map((field) => (
            <EditControl key={field.key} of={field} form={form} target={record} />
          ))}
          <Preview editable={editable} edits={values} target={record} />
          <KeptBack target={record} patch={patchOf(editable, values)} />
          <FleetCopyNotice target={record} />
          {isAction(target) && <FiledNotice type={target.actionType} id={target.actionId} />}
          <ReasonField field={fields.reason} />
        </>
      );
    },
  });
}

export async function openRecordVoid(target: Target): Promise<void> {
  if (!(await forDialog(isFreeToAmend(target)))) return;
  // The growers' accounts must be there before the dialog opens, since `KeptBack` reads them on
  // its first render.
  if (!(await forDialog(loadKeptBack(target)))) return;
  // Fixed when the dialog opens, so the instruction, the label and the check use the same word
  // even if the language changes meanwhile.
  const word = lang('CANCEL', 'FUTA');
  const typeTheWord = lang(
    `Type ${word} to confirm you mean to cancel this record.`,
    `Andika ${word} kuthibitisha unakusudia kufuta rekodi hii.`,
  );
  void openFormDialog<{ reason: string; confirmation: string }, { applied?: boolean }>({
    title: lang('Cancel this record', 'Futa rekodi hii'),
    description: nameOf(target),
    size: 'small',
    danger: true,
    submitLabel: lang('Cancel record', 'Futa rekodi'),
    initial: { reason: '', confirmation: '' },
    // Case and outer spaces don't matter: ` cancel ` becomes `CANCEL` and is accepted. The reason
    // is judged separately, so both messages can appear together.
    validate: ({ reason, confirmation }) => ({
      reason: reasonProblem(reason),
      confirmation: confirmation.trim().toUpperCase() !== word && typeTheWord,
    }),
    // The typed word only guards the button and is not sent.
    async submit({ reason }) {
      const body = { ...addressOf(target), changeKind: 'void', reason: reason.trim() } as const;
      return worded(await companyData.call('POST /manufacturing/amendments', { body }));
    },
    success: ({ applied }) =>
      applied
        ? lang('Record cancelled and logged.', 'Rekodi imefutwa na kurekodiwa.')
        : lang('Cancellation sent for approval.', 'Ombi la kufuta limetumwa kwa idhini.'),
    // `KeptBack` gets no patch here, so it counts the advance as gone.
    body: ({ fields }) => (
      <>
        <Notice tone="warning">{stopsCounting()}</Notice>
        <KeptBack target={target} />
        <FleetCopyNotice target={target} />
        {isAction(target) && <FiledNotice type={target.actionType} id={target.actionId} />}
        <ReasonField field={fields.reason} />
        <TextField id="mfVoidConfirm" label={lang(`Type ${word}`, `Andika ${word}`)} field={fields.confirmation} />
      </>
    ),
  });
}

/**
 * A function and not a constant, so the words are looked up in the language in use when the dialog
 * opens.
 */
const decisionWords = () => ({
  approve: { verb: WORDS.approve(), done: lang('Approved and applied.', 'Imeidhinishwa na kutekelezwa.') },
  reject: { verb: WORDS.reject(), done: lang('Rejected.', 'Imekataliwa.') },
  cancel: { verb: lang('Withdraw', 'Ondoa'), done: lang('Withdrawn.', 'Imeondolewa.') },
});

/** Asks the server first, since a colleague may have decided it a moment ago. */
export async function openDecision({ amendmentId }: Amendment, decision: Decision): Promise<void> {
  const fresh = await forDialog(register.reload());
  if (!fresh) return;
  // From here on the reloaded amendment is used, not the one passed in, so the dialog shows the
  // changes as the server now has them.
  const amendment = fresh.ok ? fresh.data.amendments?.find((other) => other.amendmentId === amendmentId) : undefined;
  // Catches a failed reload, a request that is no longer listed and one already settled. The toast
  // keeps them apart, with the failure's own text for the first.
  if (amendment?.status !== 'pending') {
    const gone = amendmentRefusals()[amendment ? 'amendment_not_pending' : 'amendment_not_found'];
    toast(fresh.ok ? gone : failureText(fresh), 'error');
    return;
  }
  const { verb, done } = decisionWords()[decision];
  void openFormDialog({
    title: verb,
    description: amendment.targetLabel || typeLabel(amendment.targetType),
    size: 'small',
    danger: decision === 'reject',
    submitLabel: verb,
    initial: { note: '' },
    // Only a rejection needs a note, and one of spaces alone counts as missing. Approving or
    // withdrawing may leave it empty.
    validate: ({ note }) => ({
      note: decision === 'reject' && !note.trim() && amendmentRefusals().decision_note_required,
    }),
    submit: async ({ note }) =>
      worded(
        await companyData.call('POST /manufacturing/amendments/decide', {
          body: { amendmentId, decision, note: note.trim() },
        }),
      ),
    success: done,
    // The filed receipt matters only when approving, since the other decisions leave the record as
    // it is.
    body: ({ fields }) => (
      <>
        <Notice>
          {amendment.changeKind === 'void' ? (
            stopsCounting()
          ) : (
            <ChangeRows changes={amendment.changes ?? []} of={amendment.targetType} />
          )}
        </Notice>
        {decision === 'approve' && <FiledNotice type={amendment.targetType} id={amendment.targetId} />}
        <TextAreaField id="mfDecideNote" label={lang('Note', 'Maelezo')} field={fields.note} rows={2} />
      </>
    ),
  });
}
