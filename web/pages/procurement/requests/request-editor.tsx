/*
 * Lets a user write a new order request or go on with a draft, then save it as a draft or submit
 * it. Served records are first cut down to the values the form edits, with defaults for what is
 * missing. Both buttons run the same form submit, and a shared status ref tells it which of the
 * two was meant. Blank rows are tolerated while typing and left out of the request body. Within a
 * row, item id, name and unit depend on each other and are changed together.
 */
import { useRef } from 'preact/hooks';
import type { Item } from '#contract/inventory/item.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import type { OrderRequest, OrderRequestInput, RequestedLine } from '#contract/procurement/order-request.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { ItemNameField } from '#features/line-sheet/item-name-field.tsx';
import { orFailedText } from '#features/purchase-orders/failure-text.ts';
import { writerBranch } from '#features/purchase-orders/order-requests.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field, Fields } from '#ui/form/field.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { orderRequests } from '../frame/procurement-data.ts';

/**
 * Keeps just the fields a row edits, so other facts of a served line never enter the form or the
 * request body. Called without a line it gives a blank row with quantity 1, which is how the table
 * adds rows.
 */
function lineValues({
  itemId = '',
  itemName = '',
  quantityRequested = 1,
  unitOfMeasure = '',
  note = '',
}: Partial<RequestedLine> = {}) {
  return { itemId, itemName, quantityRequested, unitOfMeasure, note };
}

type LineValues = ReturnType<typeof lineValues>;

/**
 * Used both for the first values and by editedRecord, so the two have the same shape. Without
 * lines the form starts with one blank row. An empty array is kept as it is, because ?? replaces
 * only null and undefined.
 */
function requestValues({
  priority = 'normal',
  neededBy = '',
  department = '',
  notes = '',
  lines,
}: Partial<OrderRequest> = {}) {
  return { priority, neededBy, department, notes, lines: lines?.map(lineValues) ?? [lineValues()] };
}

/**
 * Quantity and unit don't count, since a new row already has quantity 1. A row with just spaces in
 * name and note is blank.
 */
const isFilledIn = ({ itemName, note }: LineValues) => (itemName + note).trim() !== '';

/**
 * Blank rows are ignored, but a row with a note and no item is a problem, as is a filled row with
 * quantity 0. False means the lines can be sent.
 */
function linesProblem(lines: readonly LineValues[]): string | false {
  const filled = lines.filter(isFilledIn);
  if (filled.length === 0) return lang('Add at least one item.', 'Ongeza angalau bidhaa moja.');
  return (
    filled.some((line) => !line.itemName.trim() || line.quantityRequested <= 0) &&
    lang('Every line needs an item and a quantity.', 'Kila mstari unahitaji bidhaa na idadi.')
  );
}

function ItemCell({ line }: { line: Fields<LineValues> }) {
  // A name typed over an item's makes the line free text, without the item's unit.
  const name: Field<string> = {
    get value() {
      return line.itemName.value;
    },
    set value(typed) {
      line.itemName.value = typed;
      // A line that is already free text stops here, so a unit typed by hand survives later
      // changes to the name.
      if (!line.itemId.value) return;
      line.itemId.value = '';
      line.unitOfMeasure.value = '';
    },
  };

  // Writes to the row's own name field instead of the wrapper above, whose setter treats a new
  // name as typed text and clears the item id and unit. An item without a unit clears the one left
  // from before.
  function pick(item: Item) {
    line.itemName.value = item.name;
    line.itemId.value = item.itemId;
    line.unitOfMeasure.value = item.unitOfMeasure ?? '';
  }

  return (
    <ItemNameField
      invitesOneOff
      field={name}
      pricing={() => ({ currencyCode: BASE_CURRENCY, prices: 'cost' })}
      onPick={pick}
    />
  );
}

function RequestLines({ field }: { field: Field<LineValues[]> }) {
  const [quantity, unit, note] = [lang('Qty', 'Idadi'), lang('Unit', 'Kipimo'), lang('Note', 'Dokezo')];
  return (
    <RowsField<LineValues>
      id="orLines"
      field={field}
      label={lang('Requested Items', 'Bidhaa Zinazoombwa')}
      addLabel={lang('Add line', 'Ongeza mstari')}
      newRow={lineValues}
      minRows={1}
      columns={[
        { header: WORDS.item(), width: '3fr', cell: (line) => <ItemCell line={line} /> },
        {
          header: quantity,
          align: 'end',
          cell: (line) => <NumberField aria-label={quantity} min={0} field={line.quantityRequested} />,
        },
        {
          header: unit,
          // The unit can be typed only for free text. For a picked item it comes from the item and
          // is locked until the name is typed over.
          cell: (line, { itemId }) => (
            <TextField aria-label={unit} placeholder="—" disabled={itemId !== ''} field={line.unitOfMeasure} />
          ),
        },
        { header: note, width: '2fr', cell: (line) => <TextField aria-label={note} field={line.note} /> },
      ]}
    />
  );
}

function RequestEditor({ draft, close }: { draft: OrderRequest | undefined; close: () => void }) {
  // A ref and not state, because submit reads it in the same call that sets it. A state change
  // would be seen only after the next render.
  const status = useRef<OrderRequestInput['status']>('submitted');
  const form = useForm({
    initial: requestValues(draft),
    record: editedRecord(orderRequests, 'orderRequestId', draft, requestValues),
    validate: ({ lines }) => ({ lines: linesProblem(lines) }),
    async submit(values) {
      // The later entries override the spread values, so the lines sent are the filled ones. A
      // draft keeps its own branch, and an empty branch id falls back to the writer's.
      const body = {
        ...values,
        branchId: draft?.branchId || writerBranch(),
        status: status.current,
        lines: values.lines.filter(isFilledIn),
      };
      // A draft is replaced under its own id, which params takes from the record. Without a draft
      // a new request is created.
      const result = draft
        ? await companyData.call('PUT /procurement/order-requests/:orderRequestId', { params: draft, body })
        : await companyData.call('POST /procurement/order-requests', { body });
      return orFailedText(result);
    },
    choice: status,
    onSaved() {
      close();
      toast(
        status.current === 'draft'
          ? lang('Draft saved', 'Rasimu imehifadhiwa')
          : lang('Order request submitted', 'Ombi la oda limewasilishwa'),
      );
    },
  });
  const { fields } = form;

  // The status must be set before submitting and put back afterwards. If saving fails, the dialog
  // is still open and the main button must send 'submitted', not 'draft'.
  async function saveDraft() {
    status.current = 'draft';
    await form.submit();
    status.current = 'submitted';
  }

  return (
    <FormDialog
      id="orOverlay"
      form={form}
      size="large"
      columns={3}
      title={draft?.orderRequestNumber ?? lang('New Order Request', 'Ombi Jipya la Oda')}
      submitLabel={lang('Submit request', 'Wasilisha ombi')}
      footer={<Button onClick={saveDraft}>{lang('Save draft', 'Hifadhi rasimu')}</Button>}
    >
      <TextField field={fields.department} label={WORDS.department()} />
      <DateField field={fields.neededBy} label={lang('Needed by', 'Inahitajika kabla ya')} />
      <SelectField
        field={fields.priority}
        label={lang('Priority', 'Kipaumbele')}
        options={[
          { value: 'normal', label: lang('Normal', 'Kawaida') },
          { value: 'urgent', label: lang('Urgent', 'Haraka') },
        ]}
      />
      <RequestLines field={fields.lines} />
      <TextAreaField field={fields.notes} rows={2} label={WORDS.notes()} />
    </FormDialog>
  );
}

export function openRequestEditor(draft?: OrderRequest): void {
  void openDialog((close) => <RequestEditor draft={draft} close={close} />);
}
