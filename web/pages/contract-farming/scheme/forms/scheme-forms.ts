/*
 * Describes each farming action's form as data: its titles, its fields and what they offer, fill
 * in or say. Shared fields are defined once and spread into the forms, which override what
 * differs. The functions on a field run while the form is in use and read the lists of farmers,
 * intakes, settlements and items as they then stand, so an unread list yields no options instead
 * of an error. The dialog draws the fields in the order given and sends their values under the
 * keys from `keyOf`.
 */
import { today } from '#contract/calendar-day.ts';
import { detailNames } from '#contract/farming/detail-names.ts';
import { itemOfCrop } from '#contract/farming/scheme-words.ts';
import { type ActionType, type Details, isRecoverableType } from '#contract/farming/scheme.ts';
import { isSameName } from '#contract/name-key.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { catalogue } from '#features/item-catalogue/catalogue.ts';
import { type Option, toOptions } from '#ui/form/options/options.ts';
import { idOfFarmer, phoneOf } from '../farmer-rules.ts';
import { farmers, idOfIntake, idOfSettlement, intakes, referenceTo, settlements, farmerShown } from '../scheme-data.ts';
import * as terms from '../scheme-terms.ts';
import { agreedRecovery, amountHint, amountToReview, settlementCalled } from '../settlement-amounts.ts';

export type Words = readonly [english: string, swahili: string];

/**
 * One field as data. `label` and the functions are enough for a plain text field; the rest choose
 * another widget or add suggestions.
 */
export interface SchemeField {
  /** The English label is also the key under which the value is stored, unless `key` names another. */
  label: Words;
  /**
   * Needed when the label shown differs from the name the value is sent by, as with 'Payment
   * date', which is sent as 'Date'.
   */
  key?: string;
  /**
   * Without a kind, the field is text, with suggestions if it has `terms` or `options`. 'item'
   * suggests from the inventory catalogue and takes its hint from there, so a `hint` set on such a
   * field is not shown.
   */
  kind?: 'tel' | 'number' | 'money' | 'date' | 'note' | 'item';
  placeholder?: Words | string;
  /** Offered while typing; any other text is sent as typed. */
  options?: () => Option[];
  /** As a picker's. */
  ofPeople?: boolean;
  /** Offered alike, in the reader's language. The English word is sent. */
  terms?: terms.Suggested;
  required?: boolean;
  /** What the field begins with. */
  initial?: () => string;
  /** What belongs to the record that is named here. It must not stay when another is named. */
  brings?: (named: string, before: Details) => Details;
  /** What the values will do, said under the field. */
  hint?: (values: Details) => string | undefined;
  /** Whether the values ask for it; always without this. */
  isAsked?: (values: Details) => boolean;
}

export interface SchemeForm {
  title: Words;
  description: Words;
  fields: SchemeField[];
  /**
   * A second group under its own legend. Its values are sent together with the others, so its keys
   * must not repeat theirs.
   */
  more?: { legend: Words; fields: SchemeField[] };
}

/**
 * Rewording an English label therefore also changes the key that is sent, and the key by which
 * given values find their field. To change only the wording, set `key` to the old label.
 */
export const keyOf = ({ key, label }: SchemeField) => key ?? label[0];

/**
 * The value is a reference to the farmer, not just the name shown. Id and phone stand beside it,
 * which tells two farmers of one name apart.
 */
function farmerOptions(): Option[] {
  return (farmers.data ?? []).map((known) => ({
    value: referenceTo(known),
    label: known.name ?? '',
    sub: dotted(idOfFarmer(known), formatPhone(phoneOf(known))),
  }));
}

function ungradedIntakes(): Option[] {
  // An intake without a status counts as received and is offered. One with any other status is
  // not.
  return (intakes.data ?? [])
    .filter(({ status = 'received' }) => status === 'received')
    .map((intake) => ({
      value: idOfIntake(intake),
      label: idOfIntake(intake),
      sub: farmerShown(intake),
      aside: `${formatQuantity(intake.grossWeight)} kg`,
    }));
}

/**
 * Returns a function because the forms are built when the module loads. Reading the settlements at
 * that point would fix the list as it was then. A settlement without a status matches none of
 * those asked for and stays out.
 */
function settlementsIn(...statuses: string[]): () => Option[] {
  return () =>
    (settlements.data ?? [])
      .filter(({ status = '' }) => statuses.includes(status))
      .map((own) => ({
        value: idOfSettlement(own),
        label: idOfSettlement(own),
        sub: farmerShown(own),
        aside: formatMoney(own.netPayable),
      }));
}

function recoveryHint(values: Details): string | undefined {
  // Nothing is said until an input is named. After that, an empty recovery type is judged like any
  // other, so the user sees what leaving it blank will do.
  if (!values['Input type']) return undefined;
  return isRecoverableType(values['Recovery type'] ?? '')
    ? lang('It will be taken from the harvest payment.', 'Itakatwa kwenye malipo ya mavuno.')
    : lang('It will not be taken from the harvest payment.', 'Haitakatwa kwenye malipo ya mavuno.');
}

/**
 * Warns that a name will create a farmer, so that a misspelling is noticed before it is saved.
 */
function newFarmerHint({ Farmer: named = '' }: Details): string | undefined {
  const isKnown = farmers.data?.some((known) =>
    [known.name, idOfFarmer(known)].some((name) => isSameName(name, named)),
  );
  // `isKnown` is undefined while the farmers are unread. Comparing with false keeps the hint
  // silent then too, where `!isKnown` would call everyone new.
  if (!named.trim() || isKnown !== false) return undefined;
  return lang('Not among the farmers yet: will be added.', 'Hayupo kwenye orodha ya wakulima: ataongezwa.');
}

/**
 * An empty price is returned as it is, which shows no hint.
 */
const priceHint = ({ 'Price per unit': price }: Details) =>
  price &&
  lang(
    'Also for harvests that wait for their review, not for approved ones.',
    'Pia kwa mavuno yanayosubiri ukaguzi, si yaliyoidhinishwa.',
  );

/** The farmer has his money by now, or had it. */
function paymentReturned({ Reference: reference, Resolution: resolution }: Details) {
  const settlement = settlementCalled(reference);
  // Gives the settlement only if a resolution is chosen, it is not 'Pay in full', and the farmer
  // was already paid. The comparison works in either language because the field stores the English
  // word. Both hints and the question for the return day rest on this one test, so they appear and
  // vanish together.
  return resolution && resolution !== 'Pay in full' && settlement?.paidAt ? settlement : undefined;
}

function returnHint(values: Details): string | undefined {
  const settlement = paymentReturned(values);
  if (!settlement) return undefined;
  const money = formatMoney(settlement.netPayable);
  return lang(
    `The books will show that the farmer gave ${money} back.`,
    `Vitabu vitaonyesha kuwa mkulima amerudisha ${money}.`,
  );
}

/**
 * Shown only with the field for the return day, which is asked for when `paymentReturned` finds a
 * settlement, so there is a payment day to name.
 */
function returnDayHint(values: Details): string {
  const day = formatCalendarDate(paymentReturned(values)?.paidAt);
  return lang(
    `If the payment was only typed wrong, choose its own day, ${day}.`,
    `Kama malipo yalikosewa tu kuandikwa, chagua siku yake, ${day}.`,
  );
}

/**
 * The base for each form that names a farmer. 'contract-update' adds a `brings` that empties
 * 'Contract ID': that key has no field of its own, and an id given for one farmer would otherwise
 * be sent unseen with another.
 */
const farmer: SchemeField = {
  label: detailNames('Farmer'),
  placeholder: ['Type farmer name', 'Andika jina la mkulima'],
  options: farmerOptions,
  ofPeople: true,
  required: true,
};
/**
 * For actions that accept a farmer not yet listed. It is no longer a picker of people, and its
 * hint tells when the name is new.
 */
const farmerOrNew: SchemeField = {
  ...farmer,
  ofPeople: false,
  placeholder: ['Type farmer name or add new', 'Andika jina la mkulima au ongeza mpya'],
  hint: newFarmerHint,
};
/**
 * The profile fields from here to the KYC status share their keys with `farmerDetails`, which
 * fills them when a farmer is edited. If a key changes on one side only, its field opens empty.
 */
const farmerName: SchemeField = {
  label: detailNames('Farmer name'),
  placeholder: ['Farmer full name', 'Jina kamili la mkulima'],
};
const phone: SchemeField = { label: ['Phone', 'Simu'], kind: 'tel', placeholder: '+255...' };
const region: SchemeField = {
  label: ['Region', 'Mkoa'],
  placeholder: ['Type region', 'Andika mkoa'],
  // Regions are plain options, not `terms`, so they are offered and sent in the same words
  // whatever the reader's language.
  options: () => toOptions(terms.REGIONS),
};
const primaryCrop: SchemeField = {
  label: ['Primary crop', 'Zao kuu'],
  placeholder: ['Type crop', 'Andika zao'],
  terms: terms.crops,
};
/**
 * One list for both profile forms: under `more` for a new farmer, among the main fields when a
 * profile is updated.
 */
const paymentAndKyc: SchemeField[] = [
  {
    label: ['Payment method', 'Njia ya malipo'],
    placeholder: ['Mobile money, Bank, Cash...', 'Pesa kwa simu, Benki, Taslimu...'],
    terms: terms.paymentMethods,
  },
  {
    label: ['KYC status', 'Hali ya KYC'],
    placeholder: ['Pending, Complete...', 'Inasubiri, Imekamilika...'],
    terms: terms.kycStates,
  },
];
const plot: SchemeField = {
  label: ['Plot', 'Kitalu'],
  placeholder: ['Plot or farm reference', 'Jina la kitalu au shamba'],
};
const expectedOutput: SchemeField = {
  label: detailNames('Expected output'),
  kind: 'number',
  placeholder: '3400',
};
const price: SchemeField = { label: detailNames('Price per unit'), kind: 'money' };
const dueDate: SchemeField = { label: detailNames('Due date'), kind: 'date' };
/** What is typed later still counts on its own day. */
const bookedOn: SchemeField = { label: detailNames('Date'), kind: 'date', initial: today };
const nextFollowUp: SchemeField = { label: detailNames('Next follow-up'), kind: 'date' };

/**
 * These three build fields that differ only in wording or in the words they offer. `rule` uses its
 * label as the placeholder too.
 */
const note = (label: Words, placeholder: Words): SchemeField => ({ label, kind: 'note', placeholder });
const rule = (label: Words, listed: terms.Suggested): SchemeField => ({ label, placeholder: label, terms: listed });
const stage = (label: Words): SchemeField => ({
  label,
  placeholder: ['Type stage', 'Andika hatua'],
  terms: terms.cropStages,
});

/**
 * Shared by the new contract and its update, so the two offer the same rules under the same key.
 */
const pricingRule = rule(['Pricing rule', 'Kanuni ya bei'], terms.pricingRules);
/**
 * The new farmer's form shows this label as well, but sends its text under 'Quick note'.
 */
const NOTE: Words = ['Note', 'Maelezo'];
const REASON: Words = ['Reason for change', 'Sababu ya mabadiliko'];

/**
 * The type demands a form for every action, so a new action does not compile until it is described
 * here. Within one form each key must be unique, since the values, the drawn controls and the
 * details sent all go by it.
 */
export const SCHEME_FORMS: Record<ActionType, SchemeForm> = {
  'new-farmer': {
    title: ['New Farmer', 'Mkulima Mpya'],
    description: ['A name is enough to begin with.', 'Jina linatosha kuanzia.'],
    fields: [
      farmerName,
      phone,
      { ...region, placeholder: ['Type to search region or add new', 'Tafuta mkoa au ongeza mpya'] },
      { ...primaryCrop, placeholder: ['Type to search crop or add new', 'Tafuta zao au ongeza jipya'] },
      { ...note(NOTE, ['Optional short note', 'Maelezo mafupi, si lazima']), key: 'Quick note' },
    ],
    more: { legend: ['More details', 'Taarifa zaidi'], fields: paymentAndKyc },
  },
  'farmer-update': {
    title: ['Update Farmer', 'Sasisha Mkulima'],
    description: ['Correct the profile and say why.', 'Rekebisha taarifa na ueleze sababu.'],
    fields: [
      farmerName,
      phone,
      region,
      primaryCrop,
      ...paymentAndKyc,
      note(NOTE, ['Profile note', 'Maelezo ya mkulima']),
      note(REASON, ['What changed and why?', 'Nini kimebadilika na kwa nini?']),
    ],
  },
  contract: {
    title: ['New Contract', 'Mkataba Mpya'],
    description: ['What the farmer will grow, and at what price.', 'Mkulima atalima nini, na kwa bei gani.'],
    fields: [
      farmerOrNew,
      plot,
      {
        label: detailNames('Crop'),
        placeholder: ['Type crop or add new', 'Andika zao au ongeza jipya'],
        terms: terms.crops,
      },
      expectedOutput,
      price,
      dueDate,
    ],
    more: {
      legend: ['Price and recovery rules', 'Kanuni za bei na makato'],
      fields: [pricingRule, rule(['Recovery rule', 'Kanuni ya makato'], terms.recoveryRules)],
    },
  },
  'contract-update': {
    title: ['Update Contract', 'Sasisha Mkataba'],
    description: ['Fill in only what changes.', 'Jaza kinachobadilika tu.'],
    fields: [
      { ...farmer, brings: () => ({ 'Contract ID': '' }) },
      {
        label: detailNames('New status'),
        placeholder: ['Active, Suspended, Terminated...', 'Hai, Umesimamishwa, Umesitishwa...'],
        terms: terms.newStatuses,
      },
      { ...expectedOutput, placeholder: ['Update expected output', 'Sasisha mavuno yanayotarajiwa'] },
      { ...price, hint: priceHint },
      dueDate,
      pricingRule,
      note(REASON, ['Why is this agreement changing?', 'Kwa nini mkataba huu unabadilika?']),
    ],
  },
  visit: {
    title: ['Field Visit', 'Ziara ya Shambani'],
    description: ['What was seen, and when to come back.', 'Kilichoonekana, na lini kurudi.'],
    fields: [
      { ...farmerOrNew, required: false },
      plot,
      stage(['Stage observed', 'Hatua iliyoonekana']),
      nextFollowUp,
      note(
        ['Visit notes', 'Maelezo ya ziara'],
        ['What changed, what matters, and what is next.', 'Kilichobadilika, kilicho muhimu na kinachofuata.'],
      ),
    ],
  },
  'visit-update': {
    title: ['Visit Follow-up', 'Ufuatiliaji wa Ziara'],
    description: ["Brings the farmer's latest visit up to date.", 'Husasisha ziara ya mwisho kwa mkulima.'],
    fields: [
      farmer,
      stage(['Crop stage', 'Hatua ya zao']),
      {
        label: ['Issue flag', 'Tatizo'],
        placeholder: ['Pest, Disease...', 'Wadudu, Ugonjwa...'],
        terms: terms.issueTypes,
      },
      nextFollowUp,
      note(
        ['Updated notes', 'Maelezo mapya'],
        ['New information since last visit.', 'Taarifa mpya tangu ziara iliyopita.'],
      ),
    ],
  },
  intake: {
    title: ['Harvest Intake', 'Mapokezi ya Mavuno'],
    description: ['The weight as delivered. Grading comes next.', 'Uzito ulivyoletwa. Daraja hupangwa baadaye.'],
    fields: [
      farmer,
      { label: detailNames('Crop'), kind: 'item', placeholder: ['Type crop or package', 'Andika zao au kifurushi'] },
      { label: detailNames('Gross weight'), kind: 'number', placeholder: '2260', required: true },
      {
        label: ['Collection center', 'Kituo cha kukusanyia'],
        placeholder: ['Type location', 'Andika mahali'],
        terms: terms.collectionCentres,
      },
      note(NOTE, ['Optional note or attachment reference', 'Maelezo au kumbukumbu ya kiambatisho, si lazima']),
    ],
  },
  inputs: {
    title: ['Input Issue', 'Kutoa Pembejeo'],
    description: [
      'Recoverable inputs are taken from the harvest payment.',
      'Pembejeo za mkopo hukatwa kwenye malipo ya mavuno.',
    ],
    fields: [
      {
        ...farmer,
        // Swaps the recovery type with the farmer only if it still says what was agreed with the
        // former one. If the user has chosen something else, the two differ and the choice stays.
        brings(named, { Farmer, 'Recovery type': typed = '' }) {
          return { 'Recovery type': typed === agreedRecovery(Farmer) ? agreedRecovery(named) : typed };
        },
      },
      {
        label: detailNames('Input type'),
        kind: 'item',
        placeholder: ['Type input or package', 'Andika pembejeo au kifurushi'],
        required: true,
      },
      {
        label: detailNames('Quantity'),
        kind: 'number',
        placeholder: '20',
        required: true,
        // Shows the unit in which the named item is counted, so the user knows what the number
        // means. With no item found there is no unit and no hint.
        hint: (values) => itemOfCrop(catalogue.data ?? [], values['Input type'] ?? '')?.unitOfMeasure,
      },
      bookedOn,
      { ...rule(['Recovery type', 'Aina ya makato'], terms.recoveryTypes), hint: recoveryHint },
      note(
        ['Acknowledgment', 'Uthibitisho'],
        ['Reference or note for farmer confirmation', 'Kumbukumbu au maelezo ya uthibitisho wa mkulima'],
      ),
    ],
  },
  'intake-grade': {
    title: ['Grade Intake', 'Panga Daraja la Mavuno'],
    description: [
      'Opens a settlement for the accepted weight. An inventory item also goes into stock.',
      'Hufungua malipo ya uzito uliokubaliwa. Bidhaa ya stoki pia huingia stoki.',
    ],
    fields: [
      {
        label: detailNames('Intake reference'),
        placeholder: ['Intake or delivery reference', 'Namba ya mapokezi'],
        options: ungradedIntakes,
        required: true,
      },
      {
        label: ['Grade', 'Daraja'],
        placeholder: ['A, B, Premium...', 'A, B, Bora zaidi...'],
        terms: terms.grades,
      },
      {
        label: detailNames('Accepted weight'),
        kind: 'number',
        placeholder: ['After sorting', 'Baada ya kuchambua'],
      },
      {
        label: detailNames('Reject weight'),
        kind: 'number',
        placeholder: ['Removed during grading', 'Uliotolewa wakati wa kuchambua'],
      },
      bookedOn,
      note(['Grading note', 'Maelezo ya daraja'], ['What was checked and decided?', 'Nini kilikaguliwa na kuamuliwa?']),
    ],
  },
  settlement: {
    title: ['Settlement Review', 'Ukaguzi wa Malipo'],
    description: [
      'Approve first. The decision Pay then pays the farmer.',
      'Idhinisha kwanza. Kisha uamuzi wa Lipa humlipa mkulima.',
    ],
    fields: [
      {
        label: detailNames('Settlement'),
        placeholder: ['Payment reference', 'Kumbukumbu ya malipo'],
        options: settlementsIn('pending_review', 'approved'),
        required: true,
        // The amount must follow the reference. If the user picks one settlement and then another,
        // the first one's amount would otherwise be approved for the second. An amount typed
        // before the change is replaced as well.
        brings: (reference) => ({ 'Net payable': amountToReview(settlementCalled(reference)) }),
      },
      {
        label: detailNames('Decision'),
        placeholder: ['Approve, Send back, Dispute', 'Idhinisha, Rudisha, Pinga'],
        terms: terms.decisions,
        required: true,
      },
      {
        label: detailNames('Net payable'),
        kind: 'money',
        placeholder: ['TSh amount', 'Kiasi kwa TSh'],
        hint: amountHint,
      },
      {
        label: ['Payment readiness', 'Utayari wa malipo'],
        placeholder: ['Ready, Hold...', 'Tayari, Zuia kwanza...'],
        terms: terms.readiness,
      },
      { ...bookedOn, label: ['Payment date', 'Tarehe ya malipo'], key: 'Date' },
      note(
        ['Reviewer note', 'Maelezo ya mkaguzi'],
        ['Record only what the next person needs to know.', 'Andika tu anachohitaji kujua anayefuata.'],
      ),
    ],
  },
  'dispute-resolve': {
    title: ['Resolve Dispute', 'Tatua Mgogoro'],
    description: ['Decide what becomes of a disputed settlement.', 'Amua hatima ya malipo yenye mgogoro.'],
    fields: [
      {
        label: detailNames('Reference'),
        placeholder: ['Payment or intake reference', 'Kumbukumbu ya malipo au mapokezi'],
        options: settlementsIn('dispute'),
        required: true,
      },
      {
        label: detailNames('Resolution'),
        placeholder: ['Pay in full, Pay adjusted...', 'Lipa yote, Lipa kilichorekebishwa...'],
        terms: terms.resolutions,
        required: true,
        hint: returnHint,
      },
      {
        ...bookedOn,
        label: ['Money returned on', 'Tarehe ya kurudisha pesa'],
        key: 'Date',
        // The day matters only where a payment has to be undone. For a settlement that was never
        // paid, or one to be paid in full, the question does not appear.
        isAsked: (values) => paymentReturned(values) !== undefined,
        hint: returnDayHint,
      },
      {
        label: detailNames('Adjusted amount'),
        kind: 'money',
        placeholder: ['TSh amount (if adjusted)', 'Kiasi kwa TSh (kikirekebishwa)'],
      },
      { label: ['Approved by', 'Imeidhinishwa na'], placeholder: ['Approver name', 'Jina la aliyeidhinisha'] },
      note(['Decision note', 'Maelezo ya uamuzi'], ['Why this resolution?', 'Kwa nini suluhisho hili?']),
    ],
  },
};

/**
 * Both groups in one list, for whatever goes by key: the dialog takes the starting values and the
 * listed words from it. With `fields` alone, those under `more` would have no starting value.
 */
export const fieldsIn = ({ fields, more }: SchemeForm) => [...fields, ...(more?.fields ?? [])];
