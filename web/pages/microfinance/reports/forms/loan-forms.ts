/*
 * Defines the forms about lending: application, appraisal, committee decision, agreement,
 * schedule, guarantee and valuation. Each entry of `loanForms` names its signers and points to a
 * body function that turns the loaded facts into sections. The bodies share helpers for the
 * schedule, the guarantors and the collateral, so a change to one of these shows up on several
 * forms. They only read the facts, and cope with missing records by leaving values empty or rows
 * blank.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import { repaymentCapacity } from '#contract/microfinance/applications/application-rules.ts';
import { clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { sumBy } from '#contract/money.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { propertyKinds, recommendations, relationships, riskGrades } from '#features/microfinance/client-terms.ts';
import { purposes, statusLook, termInWords } from '#features/microfinance/terms.ts';
import { table } from '../catalogue/builders.ts';
import { scheduleTable } from '../catalogue/repayments.ts';
import { livelihood, nextOfKin, personalDetails, possessions } from './client-forms.tsx';
import {
  BLANK,
  type FormDescriptor,
  type FormFacts,
  formTable,
  grid,
  loanTerms,
  money,
  officerName,
  para,
  partiesOf,
  section,
  writingBox,
} from './form-parts.tsx';
import type { FormLoan } from './form-record.ts';

/**
 * The number of numbered lines on the attendance sheet, whatever the real size of the committee.
 */
const COMMITTEE_SEATS = 10;

/**
 * Works from the application, which may be undefined: the request section then prints with empty
 * values, while the sections about the client are still filled.
 */
function applicationForm(facts: FormFacts) {
  const { client, application: asked } = facts;
  // A duration without a unit is read as months. Without an application there is no term at all.
  const term = asked && termInWords(asked.requestedDuration, asked.requestedDurationUnit ?? 'months');
  return [
    section(
      'Loan Requested',
      'Mkopo Unaoombwa',
      grid([
        ['Application #', 'Maombi ya mkopo Na.', asked?.applicationNumber],
        ['Application date', 'Tarehe ya Maombi', calendarDay(asked?.submittedAt || asked?.createdAt)],
        ['Product', 'Bidhaa', asked?.productName],
        ['Amount', 'Kiasi', money(asked?.requestedAmount)],
        ['Term', 'Muda', term],
        ['Purpose', 'Madhumuni', asked?.purpose || (asked?.purposeCategory && purposes.label(asked.purposeCategory))],
      ]),
    ),
    personalDetails(client),
    livelihood(client),
    nextOfKin(client),
    possessions(facts),
  ];
}

/** What was appraised. The client's own figures stand in where nothing was. */
function appraisal({ client, loan, application }: FormFacts) {
  // The appraisal may sit on either record. The loan is spread last, so its values take precedence
  // over those of the application.
  const judged = { ...application, ...loan };
  // `??` keeps a recorded zero on the application. The client's figure is used only when the
  // application has null or no value.
  const monthlyIncome = application?.monthlyIncome ?? client.monthlyIncome;
  // A ratio of 0 prints as 0%, while a missing one leaves the value empty instead of printing a
  // lone percent sign.
  const dtiRatio = application?.dtiRatio ?? client.dtiRatio;
  return [
    section(
      'Appraisal & Assessment',
      'Tathmini',
      grid([
        ['Repayment capacity (computed)', 'Uwezo wa kulipa', money(repaymentCapacity(monthlyIncome))],
        ['Debt-to-income ratio', 'DTI', dtiRatio == null ? '' : `${dtiRatio}%`],
        ['Cash-flow score', 'Alama ya pesa', application?.cashFlowScore ?? client.cashFlowScore],
        ['Recommended amount', 'Kinachopendekezwa', money(judged.recommendedAmount)],
        [
          'Officer recommendation',
          'Pendekezo la afisa',
          judged.officerRecommendation && recommendations.label(judged.officerRecommendation),
        ],
        ['Risk grade', 'Hatari', judged.riskGrade && riskGrades.label(judged.riskGrade)],
      ]),
    ),
  ];
}

function committeeDecision(facts: FormFacts) {
  const { data, loan, application } = facts;
  // Rows run from '1.' to '10.' and carry only that first cell, leaving name, position and
  // signature to be written in. As the list is never empty, `formTable` adds no blank rows of its
  // own.
  const attendance = {
    columns: ['Na', lang('Name', 'Jina'), lang('Position', 'Cheo'), lang('Signature', 'Sahihi')],
    rows: Array.from({ length: COMMITTEE_SEATS }, (_, seat) => [`${seat + 1}.`]),
  };
  // A loan with an approval date but no recorded decision is shown with the approved label. The
  // approver appears by name, or by the stored id when no name is found. Conditions fall back to
  // the decision notes of the application. The chairperson's part is left blank to be completed by
  // hand.
  return [
    section(
      'Meeting Metadata',
      'Taarifa za Kikao',
      grid([
        ['Application #', 'Maombi ya mkopo Na.', application?.applicationNumber],
        ['Application date', 'Tarehe ya Maombi', calendarDay(application?.submittedAt || application?.createdAt)],
        ...partiesOf(facts),
      ]),
    ),
    section('Attendance', 'Mahudhurio', formTable(attendance)),
    section(
      'Approval Decision',
      'Maamuzi ya kikao',
      grid([
        ['Decision', 'Uamuzi', loan?.approvalDecision || (loan?.approvedAt && statusLook('approved').label)],
        ['Approved amount', 'Kiasi cha idhini', money(loan?.principalAmount)],
        ['Approved by', 'Mwenye idhini', data.userName(loan?.approvedBy) || loan?.approvedBy],
        ['Approval date', 'Tarehe ya idhini', calendarDay(loan?.approvedAt)],
        ['Conditions', 'Masharti', loan?.approvalConditions || application?.decisionNotes],
      ]),
      writingBox('Detailed meeting decision and reasons:', 'Maelezo ya maamuzi ya kikao na sababu:'),
    ),
    section(
      'Chairperson',
      'Mwenyekiti',
      grid([
        ['Chairperson name', 'Jina la Mwenyekiti', BLANK],
        ['Chairperson signature', 'Sahihi ya Mwenyekiti', BLANK],
        ['Date', 'Tarehe', BLANK],
        ['Institution stamp', 'Muhuri wa kampuni', BLANK],
      ]),
    ),
  ];
}

/**
 * The total is added up from the same lines that the table prints, so the two agree. Without a
 * loan or a schedule the table falls back to blank rows.
 */
function instalments({ data, loan }: FormFacts) {
  const schedule = loan?.schedule ?? [];
  const total = grid([['Total repayable', 'Jumla ya kulipa', money(sumBy(schedule, (line) => line.total))]]);
  return section('Repayment Schedule', 'Ratiba ya Marejesho', total, formTable(scheduleTable(data, schedule)));
}

/**
 * The list was already narrowed by status when the loan was loaded. The signature column returns
 * empty text on purpose of the layout: it is the space where each guarantor signs.
 */
function guarantorsSection({ data, loan }: FormFacts) {
  const guarantors = table(data, loan?.guarantors ?? [], [
    ['Name', 'Jina', (one) => `${one.firstName} ${one.lastName}`],
    ['National ID', 'Kitambulisho', (one) => one.nationalId],
    ['Phone', 'Simu', (one) => formatPhone(one.phoneNumber)],
    ['Relationship', 'Uhusiano', (one) => relationships.label(one.relationship)],
    ['Occupation', 'Kazi', (one) => one.occupation],
    ['Signature', 'Sahihi', () => ''],
  ]);
  return section('Guarantors', 'Wadhamini', formTable(guarantors));
}

/**
 * Taken from `FormLoan` so that the optional `marketValue` is part of the type.
 */
type Item = FormLoan['collaterals'][number];

/**
 * Uses `||`, so a zero counts as not valued and the next figure is tried, ending with the
 * estimate.
 */
const marketValue = (item: Item) => item.marketValue || item.valuationAmount || item.estimatedValue;

/** An item that has lost value since its estimate nets no more than it is worth. */
const netValue = (item: Item) => (item.estimatedValue > marketValue(item) ? marketValue(item) : item.estimatedValue);

/**
 * A recorded forced-sale value is printed as the net value; otherwise the lower of estimate and
 * market value is. With an estimate of 500 and a valuation of 400, both columns show 400. With a
 * valuation of 600 the market value is 600 and the net value 500. A forced-sale value of 300 would
 * replace the net figure in either case. Without `blankRows`, an empty list gets the default of
 * `formTable`.
 */
function collateralTable({ data, loan }: FormFacts, blankRows?: number) {
  // Each item is copied with its position, counted from 1, because the column functions receive
  // only the item. The stored collateral is left unchanged.
  const items = (loan?.collaterals ?? []).map((item, index) => ({ ...item, place: index + 1 }));
  const listed = table(data, items, [
    ['Na', 'Na', (item) => item.place],
    [
      'Collateral description',
      'Maelezo ya Dhamana',
      (item) =>
        [item.type && propertyKinds.label(item.type), item.description, item.registrationNumber, item.location]
          .filter(Boolean)
          .join(' - '),
    ],
    ['Market value', 'Thamani ya Soko', (item) => money(marketValue(item))],
    ['Net / forced value', 'Thamani Halisi', (item) => money(item.forcedSaleValue || netValue(item))],
  ]);
  return formTable(listed, blankRows);
}

/**
 * The full contract: terms, numbered undertakings, schedule, guarantors and collateral. The clause
 * numbers are part of the text in both languages, so adding or moving a clause means renumbering
 * each pair, and both versions must keep the same meaning because only one of them is printed.
 */
function agreement(facts: FormFacts) {
  // The names are put into the first clause in both languages, so lender and borrower are resolved
  // once here.
  const [lender, borrower] = [facts.branding.name, clientDisplayName(facts.client)];
  return [
    loanTerms(facts.loan),
    section(
      'Undertakings',
      'Makubaliano',
      para(
        `1. ${lender} lends the principal above to ${borrower}, who will use it for the stated purpose.`,
        `1. ${lender} inamkopesha ${borrower} mtaji uliotajwa juu, naye atautumia kwa madhumuni yaliyotajwa.`,
      ),
      para(
        '2. The borrower will pay each instalment by its due date. A late instalment carries the penalty of the loan product.',
        '2. Mkopaji atalipa kila awamu kwa tarehe yake. Awamu iliyochelewa itatozwa faini ya bidhaa ya mkopo.',
      ),
      para(
        '3. The borrower may settle early, and then owes no interest for the days that remain.',
        '3. Mkopaji anaweza kumaliza mkopo mapema, na hatadaiwa riba ya siku zilizobaki.',
      ),
      para(
        '4. On default the lender may, after written notice, call on the guarantors and the collateral, and report to a credit reference bureau.',
        '4. Mkopaji akishindwa kulipa, baada ya notisi ya maandishi mkopeshaji anaweza kudai wadhamini, kutumia dhamana na kutoa taarifa CRB.',
      ),
    ),
    instalments(facts),
    guarantorsSection(facts),
    section('Collateral', 'Dhamana', collateralTable(facts)),
  ];
}

/**
 * The terms and the list of guarantors come before the undertaking because its text refers to the
 * terms above. The signature of the guarantor itself comes from the descriptor's `signatures`.
 */
function guarantee(facts: FormFacts) {
  const borrower = clientDisplayName(facts.client);
  return [
    loanTerms(facts.loan),
    guarantorsSection(facts),
    section(
      'Guarantor’s Undertaking',
      'Ahadi ya Mdhamini',
      para(
        `I have read the terms above and freely guarantee the loan of ${borrower}. If it is not repaid as agreed, I will pay what is owed when the institution asks me in writing.`,
        `Nimesoma masharti yaliyo juu na kwa hiari yangu nadhamini mkopo wa ${borrower}. Usipolipwa kama ilivyokubaliwa, nitalipa deni lililobaki taasisi ikinidai kwa maandishi.`,
      ),
    ),
  ];
}

/**
 * The table lists every collateral item of the loan, but the number, the valuation date and the
 * owner are taken from the first one.
 */
function valuation(facts: FormFacts) {
  const { client, loan } = facts;
  // Undefined when the loan has no collateral. The item number is then empty, the date becomes
  // today, and the client stands in as owner.
  const [first] = loan?.collaterals ?? [];
  // The printed number is the last eight characters in capitals, so an id ending in 9f3a12bc shows
  // 9F3A12BC. With nothing on file the table offers three rows for handwriting instead of the
  // usual two. Signatures, the spouse's consent and the witness details are left blank, while the
  // names of the spouse and the loan officer are filled in from the record.
  return [
    section(
      'Valuation Metadata',
      'Taarifa za Kuthaminishwa',
      grid([
        // The end of a stored id tells one item from another, and can be written down.
        ['Collateral #', 'Dhamana Na.', first?.collateralId.slice(-8).toUpperCase()],
        ['Valuation date', 'Tarehe ya Kuthaminishwa', calendarDay(first?.valuedAt) || today()],
        ...partiesOf(facts),
      ]),
    ),
    section('Collateral Valuation Table', 'Jedwali la Dhamana', collateralTable(facts, 3)),
    section(
      'Owner Declaration',
      'Tamko la Mmiliki',
      para(
        'I, the owner of the collateral listed above, declare that it is legally owned by me, is not legally restricted, and may secure this loan at the assessed value.',
        'Mimi, mmiliki wa dhamana zilizoorodheshwa hapo juu, ninaapa na kuthibitisha kuwa ni mali yangu halali, hazijazuiwa kisheria, na ninakubali zitumike kuthibitisha mkopo huu kwa thamani iliyokadiriwa.',
      ),
      grid([
        ['Owner name', 'Jina la mmiliki', first?.ownerName || clientDisplayName(client)],
        ['Owner signature', 'Sahihi ya mmiliki', BLANK],
        ['Spouse name', 'Jina la mwenza', client.spouseName],
        ['Spouse consent/signature', 'Ridhaa na sahihi ya mwenza', BLANK],
      ]),
    ),
    section(
      'Witness and Officer Attestation',
      'Ushahidi na Uthibitisho wa Afisa',
      grid([
        ['Witness name', 'Jina la shahidi', BLANK],
        ['Relationship to client', 'Uhusiano na mteja', BLANK],
        ['Witness signature', 'Sahihi ya shahidi', BLANK],
        ['Loan officer name', 'Jina la afisa mkopo', officerName(facts)],
        ['Loan officer signature/date', 'Sahihi ya afisa / tarehe', BLANK],
        ['Before me - name/title/address/date', 'Mbele yangu - jina/cheo/anwani/tarehe', BLANK],
      ]),
    ),
  ];
}

/**
 * Spread first in an entry, so a `category` written after it wins, as the guarantor and collateral
 * forms do. `as const` keeps the literal types that `FormDescriptor` asks for.
 */
const OF_A_LOAN = { category: 'loan', requires: 'loan' } as const;

/**
 * The ids are more than labels: `findForm` and its aliases look them up, and they appear in the
 * printed reference, the file name, the access log and the email request. The application and the
 * appraisal do not require a loan, since they can be filled from an application alone. The others
 * make `runForm` ask for one.
 */
export const loanForms: FormDescriptor[] = [
  {
    id: 'loan_application',
    category: 'loan',
    title: ['Loan Application', 'Ombi la Mkopo'],
    declaration: [
      'I declare that these details are true and complete, and I allow the institution to verify them, also with a credit reference bureau.',
      'Natamka kuwa taarifa hizi ni za kweli na kamili, na nairuhusu taasisi kuzihakiki, ikiwemo kupitia taasisi ya kumbukumbu za mikopo.',
    ],
    body: applicationForm,
  },
  {
    id: 'loan_appraisal',
    category: 'loan',
    title: ['Loan Appraisal', 'Tathmini ya Mkopo'],
    signatures: ['Officer', 'Manager'],
    body: appraisal,
  },
  {
    ...OF_A_LOAN,
    id: 'credit_committee_decision',
    title: ['Credit Committee Decision', 'Maamuzi ya Kikao'],
    signatures: ['Officer', 'Manager'],
    body: committeeDecision,
  },
  {
    ...OF_A_LOAN,
    id: 'loan_agreement',
    title: ['Loan Agreement', 'Mkataba wa Mkopo'],
    signatures: ['Client', 'Officer', 'Witness'],
    body: agreement,
  },
  {
    ...OF_A_LOAN,
    id: 'repayment_schedule',
    title: ['Repayment Schedule', 'Ratiba ya Marejesho'],
    // Names no signers, so the page falls back to the client and the officer.
    body: (facts) => [loanTerms(facts.loan), instalments(facts)],
  },
  {
    ...OF_A_LOAN,
    id: 'guarantor_form',
    category: 'guarantor',
    title: ['Guarantor Form', 'Fomu ya Mdhamini'],
    signatures: ['Guarantor', 'Client', 'Officer'],
    body: guarantee,
  },
  {
    ...OF_A_LOAN,
    id: 'collateral_valuation',
    category: 'collateral',
    title: ['Collateral Valuation', 'Uthaminishaji wa Dhamana'],
    body: valuation,
  },
];
