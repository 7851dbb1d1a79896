/*
 * Defines the entry forms for clearing jobs, packages, rate cards, quotations, charges and ledger
 * entries, and joins them with the customs forms. Each form is a function that returns its title
 * and fields, some of them depending on the record being opened. Small builders near the top hold
 * the fields that several forms share, so a change there reaches each of those forms. Legs and
 * quotation lines are typed as text, one to a line, and need a write and a parse function that
 * agree on the order of the parts.
 */
import { today } from '#contract/calendar-day.ts';
import { quotedTotal } from '#contract/fleet/clearing/charge-rules.ts';
import { standardChecklist } from '#contract/fleet/clearing/checklist.ts';
import type { ChecklistItem, ClearingRateCard } from '#contract/fleet/clearing/clearing-records.ts';
import { parseLines } from '#contract/fleet/fleet-rules.ts';
import { firstTextIn, textIn } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { cargoStatuses, chargeStatuses, entryTypes, gateStatuses } from '#features/clearing/clearing-terms.ts';
import { methods } from '#features/instalments/schedule-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { createFillIn } from '#ui/form/fill-in.ts';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { AttachButton } from '../forms/attach-button.tsx';
import {
  choice,
  day,
  heading,
  lines,
  lineTotal,
  moment,
  money,
  number,
  rows,
  text,
  textHandle,
  worked,
  yesNo,
} from '../forms/fields.tsx';
import { files } from '../forms/files-field.tsx';
import type { Forms, FormValues, OpenForm } from '../forms/form-spec.ts';
import { customer, supplier } from '../forms/other-module-pickers.tsx';
import { pick } from '../forms/pickers.tsx';
import { optionsOf } from '../register/display.ts';
import { findRecord } from '../register/records.ts';
import { TRADE } from '../register/trade-words.ts';
import { customsForms, jobPicker } from './customs-forms.tsx';
import { parseQuotationLines, writeQuotationLine } from './quotation-lines.ts';

/**
 * Jobs and quotations choose from these as they stand. A rate card puts an empty choice before
 * them, so it need not be tied to one mode.
 */
const MODES = ['sea', 'air', 'road', 'rail'];
/**
 * The order is that of the text typed for a leg, and both writing and parsing use this list. A leg
 * by road from Tanga to Holili is written as a line that begins “Tanga | Holili | road”. A change
 * of order must also be made in the hint of the legs field.
 */
const LEG_COLUMNS = ['from', 'to', 'mode', 'eta'];
/**
 * Offered as suggestions to a text field, not as a closed choice.
 */
const PORTS = ['Dar es Salaam', 'Tanga', 'Mtwara', 'JNIA', 'KIA', 'Namanga', 'Holili', 'Tunduma'];
/**
 * Some of these values are used by name elsewhere: chargeTerms looks for customs_duty and vat, and
 * takeRate falls back on other. Renaming one here means changing it there as well.
 */
const CATEGORIES = [
  'agency_fee',
  'customs_duty',
  'vat',
  'port_charge',
  'shipping_line',
  'transport',
  'warehouse_storage',
  'demurrage',
  'documentation',
  'inspection',
  'other',
];

/**
 * The shared fields are functions, so each form gets its own field, with a label in the language
 * in use when the form is built.
 */
const client = () => customer('clientId', 'clientName', TRADE.client(), { required: true });
const port = () => text('portPoint', lang('Port / border point', 'Bandari / mpaka'), { suggestions: PORTS });
const cargo = () => text('cargoDescription', lang('Cargo', 'Mzigo'), { wide: true });
const container = () => text('containerNumber', lang('Container number', 'Namba ya kontena'));

/**
 * The fields that a rate card and a charge have in common. takeRate copies the same names from the
 * card to the charge, so a field added here needs a line there, or picking a card will leave it as
 * it was.
 */
const chargeHead = () => [
  text('chargeName', lang('Charge name', 'Jina la tozo'), { required: true }),
  text('chargeCode', lang('Charge code', 'Msimbo wa tozo')),
  choice('category', WORDS.category(), CATEGORIES),
  choice('chargeType', lang('Charge type', 'Aina ya tozo'), [
    'revenue',
    { value: 'disbursement', label: lang('Disbursement pass-through', 'Malipo kwa niaba ya mteja') },
    { value: 'expense', label: lang('Internal expense', 'Gharama ya ndani') },
  ]),
  choice('taxTreatment', lang('Tax treatment', 'Hali ya kodi'), ['vatable', 'zero_rated', 'exempt', 'out_of_scope']),
  money('unitAmount', lang('Unit amount', 'Bei kwa kipimo'), { required: true }),
];

/** A tax is paid for the client: it is no income of the agency's, and bears no VAT. */
const chargeTerms = ({ category, chargeType }: FormValues) => ({
  chargeType: category === 'customs_duty' || category === 'vat' ? 'disbursement' : 'revenue',
  taxTreatment: chargeType === 'disbursement' ? 'out_of_scope' : 'vatable',
});

/**
 * Copies a picked rate card into the open charge form. The values are copied, not linked: they can
 * still be changed in the form afterwards.
 */
function takeRate(card: ClearingRateCard, form: OpenForm): void {
  // The defaults stand in for fields the card does not have. Without them, picking a second card
  // with no code would leave the first card's code in the form.
  const {
    chargeName,
    chargeCode = '',
    category = 'other',
    chargeType = 'revenue',
    taxTreatment = 'vatable',
    unitAmount = null,
    supplierName = '',
  } = card;
  form.set({
    chargeName,
    chargeCode,
    category,
    chargeType,
    taxTreatment,
    unitAmount,
    supplierName,
    // Else the field would go on showing the supplier picked before.
    chosenSupplier: '',
  });
}

/**
 * Brings an item to the shape the checklist rows edit, whether it is a saved item, one of the
 * standard checklist or a new empty row. The file is looked for under documentRef and ref, so
 * items that use either name show their attachment.
 */
function checklistItem(item: ChecklistItem) {
  return {
    key: textIn(item, 'key'),
    label: item.label ?? textIn(item, 'key'),
    status: item.status || 'pending',
    documentRef: firstTextIn(item, 'documentRef', 'ref'),
  };
}

/**
 * Shows the checklist as editable rows. The standard checklist goes through checklistItem like the
 * saved items, so the cells can count on the same four fields whatever the source.
 */
function checklist() {
  return rows(
    'documentChecklist',
    checklistItem,
    (field) => (
      <RowsField
        label={lang('Document checklist', 'Orodha ya nyaraka')}
        field={field}
        newRow={() => checklistItem({})}
        addLabel={lang('Add document', 'Ongeza hati')}
        columns={[
          {
            header: TRADE.document(),
            width: '2fr',
            cell: (fields) => <TextField aria-label={TRADE.document()} field={fields.label} required />,
          },
          {
            header: WORDS.status(),
            // A new row starts as pending, so that value has to remain among the options.
            cell: (fields) => (
              <SelectField
                aria-label={WORDS.status()}
                field={fields.status}
                options={optionsOf(['missing', 'pending', 'uploaded', 'verified'])}
              />
            ),
          },
          {
            header: lang('File', 'Faili'),
            cell: (fields, item) => <AttachButton title={item.label || TRADE.document()} field={fields.documentRef} />,
          },
        ]}
      />
    ),
    standardChecklist().map(checklistItem),
  );
}

/**
 * Checks the typed lines by parsing them with the same function the field uses, so what passes
 * here is what will be sent. Only the first bad line is named: if the second and third are both
 * wrong, the message is about the second until it is put right.
 */
function checkLines(values: FormValues) {
  // Only NaN counts as wrong here, so a quantity or an amount of 0 passes.
  const wrong = parseQuotationLines(textIn(values, 'lines')).find(
    (line) => Number.isNaN(line.quantity) || Number.isNaN(line.unitAmount),
  );
  // With no bad line, the value under lines is undefined, which stands for no message.
  return {
    lines:
      wrong &&
      lang(
        `“${wrong.chargeName}” needs a number as its quantity and its amount.`,
        `“${wrong.chargeName}” inahitaji namba kwenye idadi na kiasi.`,
      ),
  };
}

/**
 * The customs forms are spread first, so a form below with the same name would take the place of
 * the customs one.
 */
export const forms: Forms = {
  ...customsForms,
  // The longest of the forms: who the job is for and its agreed total come first, then the
  // shipment, its legs and the document checklist.
  clearing: () => ({
    title: lang('New clearing job', 'Kazi mpya ya ugomboaji'),
    fields: [
      client(),
      text('clearingAgent', lang('Clearing agent / officer', 'Wakala / afisa'), {
        also: ['assignedOfficerName', 'assignedClearingOfficerName'],
      }),
      cargo(),
      money('chargeAmount', TRADE.agreedTotal(), {
        hint: lang('Left empty, it follows the job’s billable charges.', 'Ikiachwa wazi, hufuata tozo za kazi hii.'),
      }),
      heading(lang('Shipment', 'Usafirishaji')),
      choice('transportMode', lang('Transport mode', 'Njia ya usafiri'), MODES),
      container(),
      text('blNumber', lang('Bill of lading', 'Hati ya mzigo (BL)')),
      text('awbNumber', lang('Air waybill', 'Hati ya mzigo wa ndege (AWB)')),
      text('originPort', lang('Origin port', 'Bandari ya kutoka')),
      port(),
      text('carrierName', lang('Carrier', 'Msafirishaji')),
      text('vesselFlightTruck', lang('Vessel / flight / truck', 'Meli / ndege / lori')),
      day('eta', 'ETA'),
      lines('legs', lang('Legs', 'Hatua za safari'), {
        hint: lang('One on each line: from | to | mode | ETA', 'Moja kwa kila mstari: kutoka | kwenda | usafiri | ETA'),
        write: (leg) => LEG_COLUMNS.map((column) => textIn(leg, column)).join(' | '),
        parse: (typed) => parseLines(typed, LEG_COLUMNS),
      }),
      checklist(),
    ],
  }),
  // Picking a job offers its container number to the package. The fill-in is made anew for each
  // opening, so what it remembers in one form does not reach another.
  clearingPackage(opened) {
    // A new package opened from a job's drawer arrives with that job's container number, which is
    // noted here as filled in and not typed. For a saved package nothing is noted, since its
    // number is its own.
    const fillIn = createFillIn<string>({
      filled: textIn(opened, 'packageId') ? undefined : textIn(opened, 'containerNumber'),
    });
    return {
      title: lang('New package', 'Mzigo mpya'),
      fields: [
        jobPicker(true, (job, form) => fillIn(textHandle(form, 'containerNumber'), job.containerNumber ?? '')),
        choice('packageType', WORDS.type(), ['container', 'reefer', 'pallet', 'loose_cargo', 'vehicle', 'parcel']),
        container(),
        choice('containerSize', lang('Container size', 'Ukubwa wa kontena'), ['', '20ft', '40ft', '40ft HC']),
        text('description', WORDS.description()),
        number('quantity', WORDS.quantity()),
        heading(lang('In the yard', 'Yadi')),
        choice('status', WORDS.status(), cargoStatuses.options()),
        choice('gateStatus', lang('Gate', 'Lango'), gateStatuses.options()),
        moment('receivedAt', lang('Received', 'Umepokelewa')),
        moment('gateInAt', lang('Gate in', 'Umeingia langoni')),
        text('warehouseReceiptNumber', lang('Warehouse receipt', 'Stakabadhi ya ghala')),
        text('binLocation', lang('Bin', 'Sehemu')),
        files('documentRefs', lang('Documents', 'Nyaraka')),
      ],
    };
  },
  // The charge type and tax treatment are proposed by chargeTerms. A category of customs_duty or
  // vat gives disbursement, and a charge type of disbursement gives out_of_scope; otherwise they
  // are revenue and vatable.
  rateCard: () => ({
    title: lang('New rate card', 'Kadi mpya ya bei'),
    automatic: chargeTerms,
    fields: [
      text('name', WORDS.name(), { required: true }),
      choice('transportMode', lang('Transport mode', 'Njia ya usafiri'), ['', ...MODES]),
      ...chargeHead(),
      supplier('supplierName'),
      choice('status', WORDS.status(), ['active', 'inactive']),
    ],
  }),
  // The lines are kept as text while the form is open and parsed wherever they are needed: for the
  // check, for the total and for sending. The total is worked out from the lines and cannot drift
  // from them.
  clearingQuotation: () => ({
    title: lang('New quotation', 'Nukuu mpya ya bei'),
    // The status field does not offer converted, so this state is not chosen by hand in the form.
    // It is the server's convert call that turns a quotation into a job.
    isFinal: (quotation) => textIn(quotation, 'status') === 'converted',
    validate: checkLines,
    fields: [
      client(),
      choice('transportMode', lang('Transport mode', 'Njia ya usafiri'), MODES),
      text('origin', lang('Origin', 'Kutoka')),
      text('destination', lang('Destination', 'Kwenda')),
      port(),
      choice('status', WORDS.status(), ['draft', 'sent', 'accepted', 'rejected']),
      cargo(),
      lines('lines', lang('Lines', 'Mistari'), {
        required: true,
        placeholder:
          'Agency fee | 1 | 350000 | agency_fee\nPort charges | 1 | 500000 | port_charge | disbursement | out_of_scope',
        hint: lang(
          'One on each line: charge | quantity | unit amount | category | type | tax | billable',
          'Moja kwa kila mstari: tozo | idadi | bei | kundi | aina | kodi | inatozwa',
        ),
        write: writeQuotationLine,
        parse: parseQuotationLines,
      }),
      worked('totalAmount', (values) => quotedTotal(parseQuotationLines(textIn(values, 'lines')))),
    ],
  }),
  // A new charge can start from a rate card. A saved one, known by its chargeId, is not offered
  // the picker, so its agreed values are not overwritten by a card.
  clearingCharge: (charge) => ({
    title: lang('New charge line', 'Tozo mpya'),
    // Adds to the shared rules whether the client is billed: a chargeType of expense gives false,
    // the other types true.
    automatic: (values) => ({ ...chargeTerms(values), billableToClient: values.chargeType !== 'expense' }),
    fields: [
      jobPicker(),
      !textIn(charge, 'chargeId') && {
        ...pick('rateCardId', lang('Rate card', 'Kadi ya bei'), 'clearing_rate_card', {
          // Only cards marked inactive are left out, so a card with no status can still be picked.
          only: (card) => card.status !== 'inactive',
          describe: (card) => ({ label: card.name ?? '' }),
          onPick: takeRate,
        }),
        // The picked card is only a help in filling the form, and its id is not sent. This has to
        // follow the spread of pick, or a send that comes with it would win.
        send: () => ({}),
      },
      ...chargeHead(),
      number('quantity', WORDS.quantity(), { initial: 1 }),
      lineTotal(),
      choice('status', WORDS.status(), chargeStatuses.options()),
      yesNo('billableToClient', lang('Billable to the client', 'Anatozwa mteja'), { initial: true }),
      yesNo('payableToSupplier', lang('Payable to a supplier', 'Analipwa msambazaji'), {
        hint: lang(
          'A note only: record the supplier’s bill in Accounting. For money paid on the client’s behalf, choose the account “Paid for Clients”.',
          'Ni kumbukumbu tu: rekodi bili ya msambazaji kwenye Uhasibu. Kwa pesa ulizomlipia mteja, chagua akaunti “Malipo kwa Niaba ya Wateja”.',
        ),
      }),
      supplier('supplierName'),
    ],
  }),
  // An entry belongs to a job or, without one, to a client named by hand. Credit is money received
  // and debit is money owed, each in its own field.
  clientLedger: () => ({
    title: lang('New ledger entry', 'Ingizo jipya la leja'),
    // An entry with a chargeId or an invoiceId counts as final, because it stems from that charge
    // or invoice and was not entered on its own.
    isFinal: (entry) => Boolean(firstTextIn(entry, 'chargeId', 'invoiceId')),
    fields: [
      jobPicker(false),
      {
        ...text('clientName', TRADE.client(), {
          hint: lang('Only for an entry without a job.', 'Kwa ingizo lisilo na kazi tu.'),
        }),
        // The name on the chosen job goes before the typed one, so an entry cannot carry a client
        // other than its job's. The typed name is sent when no job is found or the job has no
        // name.
        send: (values) => ({
          clientName:
            findRecord('clearing_job', textIn(values, 'clearingJobId'))?.clientName || textIn(values, 'clientName'),
        }),
      },
      day('entryDate', WORDS.date(), { initial: today() }),
      choice('entryType', WORDS.type(), entryTypes.options()),
      money('creditAmount', lang('Credit (received)', 'Malipo (yaliyopokelewa)')),
      choice('method', lang('Money went into', 'Pesa ziliingia kwenye'), methods.options(), {
        hint: lang(
          'A payment that comes before its invoice is held for the client in Accounting.',
          'Malipo yanayokuja kabla ya ankara huwekwa kwa ajili ya mteja kwenye Uhasibu.',
        ),
      }),
      money('debitAmount', lang('Debit (owed)', 'Deni (linalodaiwa)'), {
        hint: lang(
          'Money given back to the client is entered in Accounting, under “Paid Advances”. It then counts here too.',
          'Pesa unazomrudishia mteja huandikwa kwenye Uhasibu, chini ya “Malipo ya Awali”. Kisha zitahesabiwa hapa pia.',
        ),
      }),
      text('reference', WORDS.reference()),
      choice('status', WORDS.status(), ['posted', 'void']),
    ],
  }),
};
