/*
 * Describes the entry forms for customs work as data: each entry of customsForms is a function
 * returning a title and a list of fields. Fields that several forms share come from the small
 * helpers at the top, which keeps their names and labels alike across forms. Two forms also derive
 * figures: the declaration adds up its three taxes, and the HS line gets its duty rate and taxes
 * from taxesOfLine.
 */
import { computeDuty } from '#contract/fleet/clearing/customs-duty.ts';
import { numberIn, type RecordOf, STATUS_FLOW, textIn } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { milestoneStatuses, milestoneTypes } from '#features/clearing/clearing-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { choice, day, heading, moment, money, number, text, worked } from '../forms/fields.tsx';
import { files } from '../forms/files-field.tsx';
import type { Forms, FormValues, OpenForm } from '../forms/form-spec.ts';
import { pick } from '../forms/pickers.tsx';
import { TRADE } from '../register/trade-words.ts';
import { vatSettings } from './clearing-data.ts';

/**
 * The declaration, milestone and permit forms share this field. When onPick is left out, spreading
 * undefined adds no key, so pick receives no onPick option rather than one set to undefined.
 */
export const jobPicker = (required = true, onPick?: (job: RecordOf<'clearing_job'>, form: OpenForm) => void) =>
  pick('clearingJobId', lang('Clearing job', 'Kazi ya ugomboaji'), 'clearing_job', {
    required,
    ...(onPick && { onPick }),
  });

const selectivity = () => choice('selectivityChannel', TRADE.selectivity(), ['', 'green', 'yellow', 'red']);
/**
 * These names are also keys of the result of taxesOfLine and inputs of the declaration's total, so
 * a rename has to reach those places too.
 */
const taxes = () => [
  money('dutyAmount', TRADE.duty()),
  money('exciseAmount', TRADE.excise()),
  money('vatAmount', 'VAT'),
];
const expiry = () => day('expiresAt', TRADE.expiry());

/**
 * Computes the derived fields of an HS line from the current form values. Both branches return the
 * same four keys, which match field names of the customsHsLine form. While the code or the value
 * is blank they are null, so half an entry yields no figures.
 */
function taxesOfLine(values: FormValues) {
  const isComplete = textIn(values, 'hsCode') && textIn(values, 'customsValueAmount');
  if (!isComplete) return { dutyRate: null, dutyAmount: null, vatAmount: null, exciseAmount: null };
  const { dutyRate, dutyAmount, vatAmount, exciseAmount } = computeDuty(
    textIn(values, 'hsCode'),
    numberIn(values, 'customsValueAmount'),
    vatSettings(),
  );
  return { dutyRate, dutyAmount, vatAmount, exciseAmount };
}

/**
 * The entries are functions so that the labels are looked up when a form is built, not once when
 * the module loads.
 */
export const customsForms: Forms = {
  // The taxes are entered by hand here, and the total leaves the customs value out: duty 250,000,
  // excise 0 and VAT 225,000 give 475,000.
  customsDeclaration: () => ({
    title: lang('New customs declaration', 'Tamko jipya la forodha'),
    fields: [
      jobPicker(),
      text('customsOffice', lang('Customs office', 'Ofisi ya forodha')),
      text('importerTin', lang('Importer TIN', 'TIN ya mwagizaji')),
      text('tansadNumber', lang('TANSAD number', 'Namba ya TANSAD')),
      choice('assessmentStatus', lang('Assessment', 'Makadirio'), [
        'draft',
        'lodged',
        'queried',
        'assessed',
        'paid',
        'released',
      ]),
      selectivity(),
      heading(lang('Value and taxes', 'Thamani na kodi')),
      money('customsValueAmount', TRADE.customsValue()),
      ...taxes(),
      worked(
        'totalTaxesAmount',
        (values) => numberIn(values, 'dutyAmount') + numberIn(values, 'exciseAmount') + numberIn(values, 'vatAmount'),
      ),
      files('documentRefs', lang('Documents', 'Nyaraka')),
    ],
  }),
  // The duty calculator opens this form with hsCode and customsValueAmount filled in, so those two
  // field names are relied on outside this module.
  customsHsLine: () => ({
    title: lang('New HS line', 'Mstari mpya wa HS'),
    automatic: taxesOfLine,
    fields: [
      pick('declarationId', TRADE.declaration(), 'customs_declaration'),
      text('hsCode', TRADE.hsCode(), { required: true }),
      text('description', WORDS.description()),
      text('countryOfOrigin', lang('Country of origin', 'Nchi ya asili')),
      money('customsValueAmount', TRADE.customsValue()),
      number('dutyRate', lang('Duty rate', 'Kiwango cha ushuru'), { suffix: '%' }),
      ...taxes(),
    ],
  }),
  customsMilestone: () => ({
    title: lang('New customs milestone', 'Hatua mpya ya forodha'),
    fields: [
      jobPicker(),
      choice('milestoneType', lang('Milestone', 'Hatua'), milestoneTypes.options()),
      choice('status', WORDS.status(), milestoneStatuses.options()),
      text('tansadNumber', lang('TANSAD number', 'Namba ya TANSAD')),
      selectivity(),
      moment('plannedAt', lang('Planned', 'Imepangwa')),
      moment('completedAt', TRADE.completed()),
    ],
  }),
  // A permit can be entered without a clearing job, hence the false. If STATUS_FLOW has no
  // cargo_permit entry, the status field gets an empty list of choices.
  cargoPermit: () => ({
    title: lang('New cargo permit', 'Kibali kipya cha mzigo'),
    fields: [
      jobPicker(false),
      text('authority', lang('Authority', 'Mamlaka'), {
        required: true,
        suggestions: ['TBS', 'TMDA', 'GCLA', 'TPHPA', 'TAEC', 'TCRA', 'WMA'],
      }),
      text('permitType', lang('Permit type', 'Aina ya kibali')),
      expiry(),
      choice('status', WORDS.status(), STATUS_FLOW.cargo_permit ?? []),
      files('documentRef', lang('Copy of the permit', 'Nakala ya kibali'), { single: true }),
    ],
  }),
  customsBond: () => ({
    title: lang('New customs bond', 'Dhamana mpya ya forodha'),
    fields: [
      text('bondNumber', lang('Bond number', 'Namba ya dhamana'), { required: true }),
      text('bondType', WORDS.type()),
      text('guarantorName', TRADE.guarantor()),
      money('amount', WORDS.amount()),
      expiry(),
    ],
  }),
  brokerCredential: () => ({
    title: lang('New broker credential', 'Leseni mpya ya wakala'),
    fields: [
      choice('credentialType', WORDS.type(), [
        'customs_agent_licence',
        'tasac_licence',
        'taffa_membership',
        'business_licence',
        'other',
      ]),
      text('referenceNumber', WORDS.reference()),
      expiry(),
      number('reminderDays', lang('Days of warning', 'Siku za tahadhari'), { initial: 30, whole: true }),
    ],
  }),
};
