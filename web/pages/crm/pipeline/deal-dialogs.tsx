/*
 * Holds the form for making or editing a deal and the drawer that shows a single one. The drawer
 * finds its deal by id in the shared `deals` list and offers editing, which opens the form, and
 * the moves to won or lost, which go through moveDeal. The form serves both cases: with a deal it
 * updates, without one it creates.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import type { Deal } from '#contract/crm/pipeline-requests.ts';
import { currencyCode } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { crmData } from '#features/crm-data.ts';
import { CurrencyField } from '#features/currency/currency-field.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { createFillIn } from '#ui/form/fill-in.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { LeadField } from '../contacts/lead-field.tsx';
import { CRM_WORDS } from '../crm-words.ts';
import { viewLead } from '../openers.ts';
import { dealName, deals, dealStages, leads, stageOf } from '../records.ts';
import { moveDeal } from './move-deal.ts';

/**
 * Shared by the form and the drawer, so both name the date alike. It is a function so that the
 * language is read at the time of drawing.
 */
const closeLabel = () => lang('Expected close', 'Tarehe ya kukamilika');

/**
 * Gives the form's values for a saved deal, or the blank ones: amount 0, stage 'new_lead' and
 * empty texts. The form also uses it to read the stored record, so what is stored and what is
 * typed have the same shape.
 */
const valuesOf = (deal?: Deal) => ({
  leadId: deal?.leadId ?? '',
  name: deal ? dealName(deal) : '',
  companyName: deal?.companyName ?? '',
  amount: deal?.amount ?? 0,
  currencyCode: currencyCode(deal?.currencyCode),
  stage: deal ? stageOf(deal) : 'new_lead',
  expectedCloseDate: calendarDay(deal?.expectedCloseDate),
});

export function openDealForm(deal?: Deal) {
  // Picking a lead offers its company name to the company field. The starting value is the company
  // of a deal that already has a lead; for a deal without a lead nothing is noted as filled in.
  const fillCompany = createFillIn<string>({ filled: deal?.leadId ? deal.companyName : undefined });
  return openFormDialog({
    title: deal ? lang('Edit deal', 'Hariri mkataba') : lang('New deal', 'Mkataba mpya'),
    initial: valuesOf(deal),
    record: editedRecord(deals, 'id', deal, valuesOf, { together: ['amount', 'currencyCode'] }),
    // An update carries the stage twice, as `stage` and as `pipelineStage`, the same pair that
    // moveDeal sends. A new deal carries `stage` alone, along with the id of the acting user as
    // its creator.
    submit: (values) =>
      deal
        ? crmData.call('PUT /crm/opportunities/:id', {
            params: deal,
            body: { ...values, pipelineStage: values.stage },
            bare: true,
          })
        : crmData.call('POST /crm/opportunities', { body: { ...values, createdByUserId: actingUserId() } }),
    success: lang('Deal saved', 'Mkataba umehifadhiwa'),
    // The money field reads the currency from the live form value, so choosing another currency
    // changes how the amount is labelled or shown without touching the number. A picked lead with
    // no company name passes on ''.
    body: ({ fields }) => (
      <>
        <TextField wide required field={fields.name} label={lang('Deal name', 'Jina la mkataba')} />
        <LeadField
          field={fields.leadId}
          onPick={({ companyName = '' }) => fillCompany(fields.companyName, companyName)}
        />
        <TextField wide field={fields.companyName} label={CRM_WORDS.company()} />
        <MoneyField field={fields.amount} currency={fields.currencyCode.value} label={WORDS.amount()} />
        <CurrencyField field={fields.currencyCode} label={WORDS.currency()} />
        <SelectField<string> field={fields.stage} label={CRM_WORDS.stage()} options={dealStages.options()} />
        <DateField field={fields.expectedCloseDate} label={closeLabel()} />
      </>
    ),
  });
}

function DealFacts({ deal }: { deal: Deal }) {
  // The lead is looked up in the list already in memory and is not requested here. If the list
  // isn't loaded or lacks this lead, the fact has no value and no link.
  const lead = leads.data?.find(({ leadId }) => leadId === deal.leadId);
  return (
    <Facts
      facts={[
        { label: WORDS.amount(), value: formatMoney(deal.amount ?? 0, deal.currencyCode), strong: true },
        {
          label: CRM_WORDS.lead(),
          value: lead && (
            <Button variant="link" onClick={() => viewLead(lead.leadId)}>
              {lead.fullName}
            </Button>
          ),
        },
        { label: closeLabel(), value: formatCalendarDate(deal.expectedCloseDate) },
        { label: lang('Created', 'Uliundwa'), value: formatCalendarDate(deal.createdAt) },
      ]}
    />
  );
}

/**
 * Tells the drawer how to show a deal. A move to the stage the deal is already in is replaced by
 * false: a won deal offers editing and "Mark lost", while one in any stage but those two offers
 * all three actions.
 */
function describeDeal(deal: Deal): RecordLook {
  const stage = stageOf(deal);
  return {
    name: dealName(deal),
    description: deal.companyName,
    badge: dealStages.look(stage),
    actions: [
      { label: WORDS.edit(), run: () => void openDealForm(deal) },
      stage !== 'won' && { label: lang('Mark won', 'Weka kuwa umepatikana'), run: () => moveDeal(deal, 'won') },
      stage !== 'lost' && {
        label: lang('Mark lost', 'Weka kuwa umeshindikana'),
        danger: true,
        run: () => moveDeal(deal, 'lost'),
      },
    ],
    tabs: [{ id: 'overview', label: WORDS.overview(), content: <DealFacts deal={deal} /> }],
  };
}

/**
 * The deal is picked out of the shared list by id rather than handed in, so the drawer's source is
 * the same data that moveDeal updates. An id that isn't in the list leads to the "not found"
 * words.
 */
export function showDeal(id: string): Promise<void> {
  return openDialog(() => (
    <RecordDrawer
      size="medium"
      source={partOf(deals, (all) => all.find((deal) => deal.id === id))}
      kind={lang('Deal', 'Mkataba')}
      missing={lang('This deal was not found.', 'Mkataba huu haukupatikana.')}
      describe={describeDeal}
    />
  ));
}
