/*
 * Keeps the list of work items for a project, with quantities, rates and amounts, and the form
 * that adds or edits one. The form works on plain values made by one function, for new and stored
 * items alike, and the save step picks the request by whether a stored item was given. An item
 * without a rate counts as unpriced, not as free, and is reported next to the total. Rates,
 * amounts and the total are drawn only for users who may see costs or price work.
 */
import { sumBy } from '#contract/money.ts';
import { type BoqItem, isPriced, valueOfWork } from '#contract/teamwork/project-money.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { figureColumn, money, qty } from '../project-columns.tsx';
import { may } from '../project-data.ts';
import { editTitle, FormNote, given, refusedAs, savedKeeping } from '../project-forms.tsx';
import { ProjectScreen } from '../project-screen.tsx';
import { TITLES } from '../project-sections.ts';
import { costCodeOptions, costCodes, PROJECT_WORDS } from '../project-terms.ts';

/**
 * This label and the two below are shared by the form and the table, so a column and its field
 * carry the same words.
 */
const unitLabel = () => lang('Unit', 'Kipimo');
const rateLabel = () => lang('Rate', 'Bei');
const provisional = () => lang('Provisional', 'Ya makadirio');

/**
 * Makes the form values for a new item, when called without an argument, or from a stored one.
 * editedRecord uses it as well, so stored and edited values have the same shape.
 */
function itemValues({
  description = '',
  itemCode = '',
  unit = '',
  costCode = '',
  quantity,
  rate,
  isProvisional = false,
}: Partial<BoqItem> = {}) {
  // Missing numbers become null, the blank state of a nullable field. The test is for null or
  // undefined only, so a stored rate of 0 stays 0.
  return { description, itemCode, unit, costCode, quantity: quantity ?? null, rate: rate ?? null, isProvisional };
}

/**
 * Adding and updating treat blanks differently: an update sends the fields as they stand so that
 * one can be cleared, while an add passes optional fields through given.
 */
function saveItem(project: Project, values: ReturnType<typeof itemValues>, stored?: BoqItem): Promise<Result> {
  // The quantity goes through given in both cases, unlike the other fields, which is why the
  // success message below looks at it separately.
  const quantity = given(values.quantity);
  // The later quantity replaces the one from the spread, so the order inside the body matters. A
  // cleared rate stays null and a cleared text stays an empty string.
  if (stored)
    return companyData.call('PUT /teamwork/boq/:boqItemId', { params: stored, body: { ...values, quantity } });
  const { description, itemCode, unit, costCode, rate, isProvisional } = values;
  // An unticked provisional box is left undefined on a new item; only true is sent.
  return companyData.call('POST /teamwork/projects/:projectId/boq', {
    params: project,
    body: {
      description,
      quantity,
      itemCode: given(itemCode),
      unit: given(unit),
      costCode: given(costCode),
      rate: given(rate),
      isProvisional: isProvisional || undefined,
    },
  });
}

/**
 * One form for both uses: with a stored item it edits, without one it adds. Title, messages and
 * request all follow that one argument.
 */
export function openItemForm(project: Project, stored?: BoqItem): void {
  // Kept aside so that the success message can compare the values before and after the edit.
  const initial = itemValues(stored);
  // The title takes at most the first 60 characters of the description, so a text of 90 characters
  // is cut and cannot overfill the heading. The record argument receives a way to read the items
  // again and the id field by which to find this one.
  void openFormDialog({
    title: stored
      ? editTitle(stored.description.slice(0, 60))
      : lang('Add — Bill of Quantities', 'Ongeza — Orodha ya Kazi na Bei'),
    initial,
    record: editedRecord(
      () => companyData.rows('GET /teamwork/projects/:projectId/boq', 'items', { params: project }),
      'boqItemId',
      stored,
      itemValues,
    ),
    submit: (values) => saveItem(project, values, stored),
    // Only the quantity is named for the comparison, matching saveItem, where it is the one field
    // not sent as it stands on an update. A new item has no earlier values to compare, so it gets
    // a fixed message.
    success: (_, values) =>
      stored
        ? savedKeeping(initial, values, { quantity: WORDS.quantity() })
        : lang('Item added.', 'Kipengele kimeongezwa.'),
    failure: refusedAs(
      stored
        ? lang('Could not save the item', 'Imeshindwa kuhifadhi kipengele')
        : lang('Could not add the item', 'Imeshindwa kuongeza kipengele'),
    ),
    // A quantity may be blank but otherwise starts at 0.001, which rules out 0. The rate has no
    // such minimum in this form, and leaving it blank marks the item as not yet priced.
    body: ({ fields }) => (
      <>
        <TextAreaField
          id="pmbDesc"
          field={fields.description}
          label={WORDS.description()}
          required={lang('An item needs a description.', 'Kipengele kinahitaji maelezo.')}
          rows={2}
          wide
          autoFocus
        />
        <TextField
          id="pmbCode"
          field={fields.itemCode}
          label={lang('Item code', 'Namba ya kipengele')}
          maxLength={80}
        />
        <TextField
          id="pmbUnit"
          field={fields.unit}
          label={unitLabel()}
          placeholder="sum, pcs, km, m2, Trip"
          maxLength={40}
        />
        <NumberField id="pmbQty" field={fields.quantity} label={WORDS.quantity()} min={0.001} nullable />
        <MoneyField
          id="pmbRate"
          field={fields.rate}
          label={rateLabel()}
          placeholder={lang('blank = not yet priced', 'wazi = bado haina bei')}
          nullable
        />
        <SelectField
          id="pmbCostCode"
          field={fields.costCode}
          label={PROJECT_WORDS.costCode()}
          options={costCodeOptions()}
        />
        <CheckboxField id="pmbProvisional" field={fields.isProvisional} label={provisional()} wide />
        <FormNote>
          {lang(
            'Leave the rate blank for an item that is not priced yet. It is left out of the total and counted apart, not treated as free.',
            'Acha bei wazi kama bado haijulikani. Kipengele hicho hakiingii kwenye jumla, wala hakihesabiwi kuwa cha bure.',
          )}
        </FormNote>
      </>
    ),
  });
}

/**
 * Puts the number of unpriced items beside the total, so that a sum over an incomplete list is not
 * read as the full price.
 */
function Totals({ items }: { items: BoqItem[] }) {
  // With 12 items of which 3 fail isPriced, the badge reads "3 unpriced". At zero it is left out.
  const unpriced = items.filter((item) => !isPriced(item)).length;
  return (
    <>
      {unpriced > 0 && <Badge tone="warning">{lang(`${unpriced} unpriced`, `${unpriced} bila bei`)}</Badge>}
      <Text strong>{`${WORDS.total()}: ${money(sumBy(items, valueOfWork))} TZS`}</Text>
    </>
  );
}

/**
 * Draws the table and passes the project on to the edit form, which needs it to read the list
 * again.
 */
function Items({ project }: { project: Project }) {
  const items = companyData.useList('GET /teamwork/projects/:projectId/boq', 'items', {
    params: { projectId: project.projectId },
  });
  // Either permission is enough, because someone who prices work has to see the rates even without
  // access to costs.
  const seesRates = may('viewCost') || may('priceWork');
  const unset = lang('This item is not priced', 'Kipengele hiki hakina bei');
  // The total is worked out over all loaded items, not just the 100 rows of a page. It is withheld
  // from users who may not see rates, and is absent while the list is loading or empty.
  return (
    <RecordList<BoqItem>
      source={items}
      rowKey={(item) => item.boqItemId}
      pageSize={100}
      actions={seesRates && items.data?.length ? <Totals items={items.data} /> : undefined}
      empty={lang('No work has been listed yet.', 'Bado hakuna kazi iliyoorodheshwa.')}
      columns={[
        textColumn(lang('Item', 'Namba'), (item) => item.itemCode, { phone: 'hidden' }),
        textColumn(WORDS.description(), (item) => item.description, {
          strong: true,
          phone: 'title',
          // Joins the cost code label and the provisional mark. Either may be falsy, so an item
          // can show both, one or neither.
          detail: (item) =>
            dotted(item.costCode && costCodes.label(item.costCode), item.isProvisional && provisional()),
        }),
        figureColumn(WORDS.quantity(), (item) => item.quantity, { format: qty }),
        textColumn(unitLabel(), (item) => item.unit),
        seesRates && figureColumn(rateLabel(), (item) => item.rate, { unset, phone: 'hidden' }),
        seesRates && figureColumn(WORDS.amount(), valueOfWork, { unset, strong: true }),
      ]}
      rowActions={(item) => [may('priceWork') && { label: WORDS.edit(), run: () => openItemForm(project, item) }]}
    />
  );
}

export function View() {
  // The add button passes openItemForm itself; called with just the project, it has no stored item
  // and opens as an add.
  return (
    <ProjectScreen
      title={TITLES.boq()}
      mainAction={may('priceWork') && { label: lang('Add item', 'Ongeza kipengele'), run: openItemForm }}
      Body={Items}
    />
  );
}
