/*
 * Builds the drawers for a partner firm, a referral and a referral fee. Each starts from plain
 * form values, with '' or 0 for what is blank, and turns them into a request body on submit. In
 * the partner and referral bodies a zero number becomes undefined, and optional texts go through
 * textsToSend. The referral form can also create a partner on the spot, through the same endpoint
 * as the full partner drawer.
 */
import type { FeeInput, PartnerInput, Referral, ReferralInput, ReferralPartner } from '#contract/attorneys/referral.ts';
import { calendarDay, instantOf } from '#contract/calendar-day.ts';
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet, FormGrid } from '#ui/form/form-layout.tsx';
import { MultiPickerField } from '#ui/form/multi-picker-field.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { quickCreate } from '#ui/form/options/quick-create.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { firm, serviceTypes } from '../firm-data.ts';
import { firmFailure, pleaseSelect } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
import { shownName } from '../labels/human-label.ts';
import { referralStatuses } from '../labels/terms.ts';
import { typedNames, useRows } from '../pickers/picker-source.ts';
import { MatterPicker } from '../pickers/record-pickers.tsx';
import { directions, feeKinds, referralPartners, referrals } from './referral-data.ts';

/**
 * Starting suggestions for a partner's practice areas. They do not pass through `lang`, so they
 * read the same in both languages.
 */
const PRACTICE_AREAS = [
  'Litigation',
  'Conveyancing',
  'Corporate',
  'Employment',
  'Criminal',
  'Family',
  'Intellectual property',
  'Tax',
  'Banking',
  'Arbitration',
  'Land',
  'Immigration',
  'Regulatory',
  'Commercial',
];

/**
 * Adds the areas already given to partners and the firm's own service names to the fixed list, so
 * that wording in use is offered again. A list that has not loaded adds nothing. The spread makes
 * a new array, so sorting leaves PRACTICE_AREAS as it is; the sort goes by character code, which
 * puts `Tax` before `land`.
 */
function practiceAreaCatalog(): string[] {
  const ofPartners = referralPartners.data?.flatMap(({ practiceAreas = [] }) => practiceAreas) ?? [];
  const services = serviceTypes.data?.map(({ name }) => name) ?? [];
  return [...PRACTICE_AREAS, ...ofPartners.map((area) => area.trim()), ...services].sort();
}

/**
 * Spread into a picker, so that its label and the message for an empty choice use the same words.
 */
const mustChoose = (label: string) => ({
  label,
  required: pleaseSelect(label),
});

function blankPartner() {
  // Typed on its own because a bare `[]` in the returned object would be inferred as an array that
  // accepts no strings.
  const practiceAreas: string[] = [];
  const texts = {
    firmName: '',
    contactName: '',
    phone: '',
    email: '',
    tin: '',
    vrn: '',
    address: '',
    city: '',
    country: '',
  };
  return { ...texts, practiceAreas, feeDefaultPct: 0 };
}

/**
 * Tax numbers and address have no property of their own in the body; they are written into
 * `notes`, one per line. A city of Arusha with the other four left blank gives notes of `City:
 * Arusha`.
 */
function partnerBody(values: ReturnType<typeof blankPartner>): PartnerInput {
  const { firmName, contactName, phone, email, practiceAreas, feeDefaultPct, tin, vrn, address, city, country } =
    values;
  // Blank text gives '', which the filter below removes, so no label stands without a value.
  const line = (label: string, text: string) => text.trim() && `${label}: ${text.trim()}`;
  const lines = [
    vxTaxIdLine('TIN', tin),
    vxTaxIdLine('VRN', vrn),
    line('Address', address),
    line('City', city),
    line('Country', country),
  ];
  // A fee share of 0 becomes undefined and is left out of the JSON, so an untouched field and a
  // typed 0 are sent alike.
  return {
    firmName,
    practiceAreas,
    jurisdictions: ['TZ'],
    feeDefaultPct: feeDefaultPct || undefined,
    ...textsToSend({ contactName, phone, email, notes: lines.filter(Boolean).join('\n') }),
  };
}

/**
 * Creates only: it takes no partner, and the form starts blank each time.
 */
export function openPartnerDialog() {
  return openFormDialog({
    title: lang('Partner firm', 'Kampuni mshirika'),
    drawer: true,
    columns: 1,
    initial: blankPartner(),
    submit: (values) => firm.call('POST /attorneys/referral-partners', { body: partnerBody(values) }),
    success: lang('Partner firm saved', 'Kampuni mshirika imehifadhiwa'),
    failure: firmFailure(),
    // The practice area suggestions are gathered while the body renders, from whatever partners
    // and service types are loaded by then.
    body: ({ fields }) => (
      <>
        <FormGrid>
          <TextField
            required={lang('Firm name is required.', 'Jina la kampuni linahitajika.')}
            field={fields.firmName}
            label={lang('Firm name', 'Jina la kampuni')}
          />
          <TextField field={fields.contactName} label={lang('Contact', 'Mtu wa mawasiliano')} />
          <TextField type="tel" field={fields.phone} label={WORDS.phone()} />
          <TextField type="email" field={fields.email} label={WORDS.email()} />
          <MultiPickerField
            wide
            field={fields.practiceAreas}
            label={lang('Practice areas', 'Maeneo ya utaalamu')}
            placeholder={lang('Search or create practice areas…', 'Tafuta au unda maeneo ya utaalamu…')}
            {...typedNames(practiceAreaCatalog())}
          />
          <NumberField
            field={fields.feeDefaultPct}
            label={lang('Fee share', 'Mgao wa ada')}
            suffix="%"
            min={0}
            max={100}
          />
        </FormGrid>
        <FieldSet legend={lang('Tax and address', 'Kodi na anwani')}>
          <TextField field={fields.tin} label="TIN" />
          <TextField field={fields.vrn} label="VRN" />
          <TextField wide field={fields.address} label={WORDS.address()} />
          <TextField field={fields.city} label={lang('City', 'Jiji')} />
          <TextField field={fields.country} label={lang('Country', 'Nchi')} />
        </FieldSet>
      </>
    ),
  });
}

/**
 * Used both for the rows of the picker and for a partner just created in it, so the new one
 * appears in the same shape. A firm without a name to show gets a dash.
 */
const partnerOption = ({ partnerId, firmName, contactName }: ReferralPartner) => ({
  value: partnerId,
  label: shownName(firmName) || '—',
  sub: contactName,
});

/**
 * A function and not a constant, so its labels are read in the language of the moment the form is
 * drawn.
 */
const createPartner = () =>
  quickCreate({
    title: lang('New partner firm', 'Kampuni mshirika mpya'),
    fields: [
      { name: 'firmName', label: lang('Firm name', 'Jina la kampuni'), required: true },
      { name: 'contactName', label: lang('Contact', 'Mtu wa mawasiliano') },
      { name: 'phone', label: WORDS.phone(), type: 'tel' },
    ],
    // The firm name is required and sent as typed; the two optional texts are split off to go
    // through textsToSend.
    endpoint: ({ firmName, ...texts }) =>
      firm.call('POST /attorneys/referral-partners', { body: { firmName, ...textsToSend(texts) } }),
    pick: partnerOption,
  });

/**
 * Serves a new referral and an existing one, and is also given to editedRecord, so the form and
 * the record are read the same way. Missing amounts become 0 for the money fields, and
 * referralBody turns them back. A new referral starts as `out` and `sent`; its status field is not
 * shown, so it is submitted as `sent`.
 */
const referralValues = (referral?: Referral) => ({
  partnerId: referral?.partnerId ?? '',
  direction: referral?.direction ?? 'out',
  matterId: referral?.matterId ?? '',
  subject: referral?.subject ?? '',
  summary: referral?.summary ?? '',
  feeFixedTzs: referral?.feeFixedTzs ?? 0,
  matterValueTzs: referral?.matterValueTzs ?? 0,
  due: calendarDay(referral?.responseDueAt),
  status: referral?.status ?? 'sent',
});

/**
 * The form holds the due date as a day only; `T17:00` is added so that the response is due at five
 * in the afternoon and not at the start of the day. The `due &&` keeps a blank day from reaching
 * instantOf as a bare time. Amounts of 0 are left out, as not given.
 */
function referralBody(values: ReturnType<typeof referralValues>): ReferralInput {
  const { partnerId, direction, matterId, subject, summary, feeFixedTzs, matterValueTzs, due, status } = values;
  return {
    partnerId,
    direction,
    subject,
    feeFixedTzs: feeFixedTzs || undefined,
    matterValueTzs: matterValueTzs || undefined,
    status,
    ...textsToSend({ matterId, summary, responseDueAt: due && instantOf(`${due}T17:00`) }),
  };
}

/**
 * The presence of `referral` decides the title, the request, the success message and whether the
 * status can be changed.
 */
export function openReferralDialog(referral?: Referral) {
  return openFormDialog({
    title: referral ? lang('Edit referral', 'Hariri uelekezaji') : lang('New referral', 'Uelekezaji mpya'),
    drawer: true,
    initial: referralValues(referral),
    record: editedRecord(referrals, 'referralId', referral, referralValues),
    submit: (values) => {
      const body = referralBody(values);
      // The whole record is passed as params, and `:referralId` in the path is filled from it.
      return referral
        ? firm.call('PUT /attorneys/referrals/:referralId', { params: referral, body })
        : firm.call('POST /attorneys/referrals', { body });
    },
    success: referral
      ? lang('Referral updated', 'Uelekezaji umesasishwa')
      : lang('Referral created', 'Uelekezaji umeundwa'),
    failure: firmFailure(),
    // useRows is a hook, so it has to run on each render of this component and must not be moved
    // behind a condition.
    body: function ReferralFields({ fields }) {
      return (
        <>
          <PickerField
            field={fields.partnerId}
            {...mustChoose(lang('Partner firm', 'Kampuni mshirika'))}
            {...useRows(referralPartners, partnerOption)}
            ofPeople
            placeholder={lang('Search or create partner firm…', 'Tafuta au unda kampuni mshirika…')}
            create={createPartner()}
          />
          <SelectField field={fields.direction} label={lang('Direction', 'Mwelekeo')} options={directions.options()} />
          <TextField wide required field={fields.subject} label={lang('Subject', 'Mada')} />
          <MatterPicker wide field={fields.matterId} label={lang('Case', 'Shauri')} />
          <TextAreaField wide field={fields.summary} label={lang('Summary', 'Muhtasari')} />
          <MoneyField field={fields.feeFixedTzs} label={lang('Fixed fee', 'Ada maalum')} />
          <MoneyField field={fields.matterValueTzs} label={lang('Case value', 'Thamani ya shauri')} />
          <DateField field={fields.due} label={lang('Response due', 'Jibu linahitajika')} />
          {referral && (
            <SelectField field={fields.status} label={WORDS.status()} options={referralStatuses.options()} />
          )}
        </>
      );
    },
  });
}

/**
 * Carries the fixed fee besides what the picker displays, because openFeeDialog reads it from the
 * chosen option. A missing fee counts as 0, and a referral without a subject is shown by its id.
 */
const referralOption = ({ referralId, subject, status, feeFixedTzs = 0 }: Referral) => ({
  value: referralId,
  label: shownName(subject) || referralId,
  sub: referralStatuses.label(status),
  feeFixedTzs,
});

/**
 * Opened from a referral's row, it starts with that referral and its fixed fee; opened without
 * one, the referral is still to be chosen and the amount is 0.
 */
export function openFeeDialog(referral?: Referral) {
  // The amount last suggested by the form, as opposed to typed. It lives outside the body
  // component, so it survives the form's redraws.
  let proposed = referral?.feeFixedTzs ?? 0;
  return openFormDialog<Required<FeeInput>, unknown>({
    title: lang('Accrue referral fee', 'Rekodi ada ya uelekezaji'),
    drawer: true,
    initial: {
      referralId: referral?.referralId ?? '',
      kind: 'payable',
      amountTzs: proposed,
      notes: '',
    },
    // Refuses 0 as well as negative amounts, so the 0 of a blank form cannot be submitted. A valid
    // amount gives false in place of a message.
    validate: ({ amountTzs }) => ({ amountTzs: amountTzs <= 0 && lang('Enter an amount.', 'Weka kiasi.') }),
    submit: ({ notes, ...fee }) =>
      firm.call('POST /attorneys/referral-fees', { body: { ...fee, ...textsToSend({ notes }) } }),
    success: lang('Referral fee accrued', 'Ada ya uelekezaji imerekodiwa'),
    failure: firmFailure(),
    body: function FeeFields({ fields }) {
      // The fee of one referral is not proposed for another.
      function propose({ feeFixedTzs }: ReturnType<typeof referralOption>) {
        // The amount changes only while it still equals the last suggestion. Opened at 50,000,
        // choosing a referral with a fee of 80,000 sets 80,000; had 60,000 been typed, it would
        // stay.
        if (fields.amountTzs.value === proposed) fields.amountTzs.value = feeFixedTzs;
        // Moves on even when a typed amount was kept, so the next comparison is with the referral
        // now chosen.
        proposed = feeFixedTzs;
      }
      return (
        <>
          <PickerField
            wide
            field={fields.referralId}
            {...mustChoose(lang('Referral', 'Uelekezaji'))}
            {...useRows(referrals, referralOption)}
            ofPeople
            onSelect={propose}
            placeholder={lang('Search referral…', 'Tafuta uelekezaji…')}
          />
          <SelectField field={fields.kind} label={lang('Kind', 'Aina')} options={feeKinds.options()} />
          <MoneyField required field={fields.amountTzs} label={WORDS.amount()} />
          <TextAreaField wide field={fields.notes} label={WORDS.notes()} />
        </>
      );
    },
  });
}
