/*
 * Writes the text of each type of loan document, in English and Swahili. The caller picks an entry
 * of TEMPLATES by type and passes it a LoanFile; the writer answers blocks of text built with the
 * typesetting helpers, or stops through notYet. The writers store nothing and share no state, but
 * some count on the payments being in date order. Many figures are read ready-made from the loan,
 * while the agreement works out its plan from the terms and the demand letters add up the
 * instalments.
 */
import { addDays, today, formatDayFirst } from '#contract/calendar-day.ts';
import type { Collateral, Guarantor } from '#contract/microfinance/applications/application.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import type { LoanDocumentType } from '#contract/microfinance/loans/loan-document.ts';
import { chargeOn, repaymentPlan } from '#contract/microfinance/loans/loan-schedule.ts';
import type { Loan, Payment } from '#contract/microfinance/loans/loan.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { counted, type Words } from '#contract/wording.ts';
import { refuse } from '#server/platform/refuse.ts';
import { BORROWER_WORDS } from '../borrower-words.ts';
import { shillings } from '../client-messages.ts';
import { type BookLine, owedLines, unpaid } from '../loans/book-lines.ts';
import type { LoanTerms } from '../loans/loan-book.ts';
import { clauses, facts, paragraph, signatures, table } from './typesetting.ts';

/** All that is on file about one loan. */
export interface LoanFile {
  lender: string;
  /**
   * The loan as presented, with its arrears, due and outstanding figures already worked out. The
   * writers print these and do not derive them again.
   */
  loan: Loan;
  /**
   * The agreement is worked out from these, and not from the instalments as they stand now.
   */
  terms: LoanTerms;
  /**
   * The instalments with what is still unpaid on them, from which the demand letters split the
   * debt into principal, interest, fees and penalty.
   */
  lines: BookLine[];
  client: Client;
  /** The confirmed ones, oldest first. */
  payments: Payment[];
  /**
   * May be empty: the guarantor agreement then refuses, and the other documents go ahead without
   * them.
   */
  guarantors: Guarantor[];
  collateral: Collateral[];
}

/**
 * Keyed by frequency, so that a new frequency does not compile until it has words. The English
 * stands before 'instalment' and the Swahili after the count, as in 'awamu 12 za kila mwezi'.
 */
const PERIODS: Record<LoanTerms['repaymentFrequency'], Words> = {
  daily: ['daily', 'kila siku'],
  weekly: ['weekly', 'kila wiki'],
  bi_weekly: ['fortnightly', 'kila wiki mbili'],
  monthly: ['monthly', 'kila mwezi'],
};

/**
 * These headings are shared by the tables of the agreement and the statement. The agreement has a
 * column of its own for fees, as its plan shows no penalties.
 */
const DUE_DATE: Words = ['Due date', 'Tarehe'];
const PRINCIPAL: Words = ['Principal', 'Mtaji'];
const INTEREST: Words = ['Interest', 'Riba'];
/** Fees, and the penalties of a late instalment. */
const CHARGES: Words = ['Charges', 'Ada'];
const TOTAL: Words = ['Total', 'Jumla'];

/**
 * A stored code without an entry in BORROWER_WORDS is printed as it stands.
 */
const wordFor = (stored = '') => BORROWER_WORDS[stored] ?? stored;
/**
 * Gives false and not a formatted zero when the amount is missing, zero or negative, so that a
 * caller can tell that there is nothing to charge.
 */
const charge = (amount = 0) => amount > 0 && shillings(amount);
const nameOf = ({ firstName, lastName }: Guarantor) => `${firstName} ${lastName}`;

/**
 * An item without a registration number is printed without a trailing comma.
 */
const nameOfItem = ({ description, registrationNumber }: Collateral) =>
  [description, registrationNumber].filter(Boolean).join(', ');

/**
 * The return type never tells the compiler that the code after a call is not reached. This is what
 * lets receipt write a payment or else notYet, and go on with a payment that is certainly there.
 */
function notYet(reason: Words): never {
  refuse(409, 'document_not_applicable', reason);
}

/**
 * Opens the documents below as their common heading. The name is the one on the loan, while the
 * ID, phone and address come from the client's record. Parts of the address that are blank are
 * left out together with their commas.
 */
function borrower({ client, loan }: LoanFile): string {
  return facts(
    ['Borrower / Mkopaji', `${loan.clientName} (${client.clientNumber})`],
    ['ID number / Kitambulisho', client.nationalId],
    ['Phone / Simu', formatPhone(client.phoneNumber)],
    ['Address / Anwani', [client.village, client.ward, client.district, client.region].filter(Boolean).join(', ')],
    ['Loan / Mkopo', `${loan.loanNumber}, ${loan.productName}`],
  );
}

/**
 * Puts the loan's penalty terms into one sentence in each language. It takes the words for the
 * kind of penalty and the words for the days of grace, and joins them around the due date.
 */
function penaltyClause({ penaltyType, penaltyValue, penaltyGraceDays }: LoanTerms): Words | false {
  // A loan without a kind of penalty, or with a value of zero, has no penalty clause.
  if (!penaltyType || !penaltyValue) return false;
  // The value is money for the two flat kinds and a percentage for the other two, which print
  // penaltyValue itself and leave this text unused.
  const amount = shillings(penaltyValue);
  // The keys are the kinds of penalty, so a new kind does not compile until it is worded in both
  // languages.
  const charges: Record<typeof penaltyType, Words> = {
    flat: [`${amount}, charged on the oldest late instalment`, `${amount} kwenye awamu iliyochelewa zaidi`],
    flat_per_installment: [`${amount} for each late instalment`, `${amount} kwa kila awamu iliyochelewa`],
    percentage_arrears: [
      `${penaltyValue}% of the late amount for each month or part of a month`,
      `${penaltyValue}% ya kiasi kilichochelewa kwa kila mwezi au sehemu ya mwezi`,
    ],
    percentage_principal: [
      `${penaltyValue}% of the late principal for each month or part of a month`,
      `${penaltyValue}% ya mtaji uliochelewa kwa kila mwezi au sehemu ya mwezi`,
    ],
  };
  const [english, swahili] = charges[penaltyType];
  // With 5 days of grace the sentence opens 'Payment more than 5 days after the due date'; with
  // none it opens 'Payment after the due date'.
  const [grace, swahiliGrace] = penaltyGraceDays
    ? [`more than ${penaltyGraceDays} days after`, `zaidi ya siku ${penaltyGraceDays} baada ya`]
    : ['after', 'baada ya'];
  return [
    `Payment ${grace} the due date bears a penalty of ${english}.`,
    `Malipo yatakayofanywa ${swahiliGrace} tarehe ya awamu yatatozwa faini ya ${swahili}.`,
  ];
}

/**
 * Sets out the terms, the clauses and the schedule of the loan for signature. It does not look at
 * the loan's status or payments, so it can be written again later with the same plan as long as
 * the terms are the same.
 */
function agreement(file: LoanFile): string[] {
  const { lender, loan, terms, guarantors, collateral } = file;
  // The terms serve as both arguments. The plan is calculated afresh from them, so payments and
  // penalties since the loan was paid out do not show in the schedule.
  const plan = repaymentPlan(terms, terms);
  const day = formatDayFirst(loan.disbursedAt);
  // For insurance and legal costs, which are worded as paid to the provider. The processing fee
  // goes through charge instead. Like charge, this gives false when there is no cost.
  const cost = (amount: number) => amount > 0 && `${shillings(amount)}, paid to the provider / hulipwa kwa mtoa huduma`;
  // Any method other than 'flat_rate' is printed as reducing balance, so a third method would need
  // its own words here.
  const method = terms.interestMethod === 'flat_rate' ? 'flat / riba sawa' : 'reducing balance / salio linalopungua';
  const [often, swahiliOften] = PERIODS[terms.repaymentFrequency];
  // Counted from the plan, so that the number in the first clause agrees with the rows of the
  // schedule below it.
  const count = plan.installments.length;
  // The clauses on the order of payment, early repayment and notice are fixed text that nothing
  // here derives from the terms. A change to any of those rules has to be carried into both
  // languages by hand.
  return [
    paragraph(
      `This agreement is made on ${day} between ${lender} (the Lender) and the Borrower:`,
      `Mkataba huu umefanywa tarehe ${day} kati ya ${lender} (Mkopeshaji) na Mkopaji:`,
    ),
    borrower(file),
    facts(
      ['Amount lent / Kiasi cha mkopo', shillings(terms.amount)],
      ['Interest a year / Riba kwa mwaka', `${terms.interestRatePerAnnum}%, ${method}`],
      ['Interest in all / Jumla ya riba', shillings(plan.totalInterest)],
      ['Processing fee / Ada ya mkopo', charge(plan.processingFee)],
      ['Insurance / Bima', cost(chargeOn(terms.amount, terms.insuranceFeeType, terms.insuranceFeeValue))],
      ['Legal costs / Gharama za sheria', cost(chargeOn(terms.amount, terms.legalFeeType, terms.legalFeeValue))],
      ['Amount received / Kilichopokelewa', shillings(plan.received)],
      ['Total to repay / Jumla ya kulipa', shillings(plan.totalRepayable)],
      ['Collateral / Dhamana', collateral.map(nameOfItem).join('; ')],
      ['Guarantors / Wadhamini', guarantors.map(nameOf).join(', ')],
    ),
    clauses(
      [
        `The Borrower shall repay the loan in ${counted(count, `${often} instalment`)}, as the schedule below sets out.`,
        `Mkopaji atalipa mkopo kwa awamu ${count} za ${swahiliOften}, kama ratiba iliyo chini inavyoonyesha.`,
      ],
      [
        'A payment goes to the oldest instalment first: to its penalty, then its fees, its interest and its principal.',
        'Kila malipo huanza na awamu ya zamani zaidi: faini yake, kisha ada, riba na mtaji.',
      ],
      penaltyClause(terms),
      [
        'The Borrower may repay the loan early at any time without a charge, and then pays interest only up to that day.',
        'Mkopaji anaweza kumaliza mkopo mapema wakati wowote bila kutozwa, na hapo atalipa riba ya hadi siku hiyo tu.',
      ],
      [
        'If the Borrower fails to pay, the Lender may, after written notice of fourteen days, demand all that is owed and enforce any security.',
        'Mkopaji akishindwa kulipa, baada ya notisi ya maandishi ya siku kumi na nne Mkopeshaji anaweza kudai deni lote na kutumia dhamana yoyote iliyowekwa.',
      ],
      [
        "The Lender may share the Borrower's repayment record with a licensed credit reference bureau.",
        'Mkopeshaji anaweza kutoa kumbukumbu za malipo ya Mkopaji kwa taasisi yenye leseni ya kumbukumbu za mikopo.',
      ],
      [
        'The laws of the United Republic of Tanzania govern this agreement.',
        'Mkataba huu unaongozwa na sheria za Jamhuri ya Muungano wa Tanzania.',
      ],
    ),
    table(
      [DUE_DATE, PRINCIPAL, INTEREST, ['Fees', 'Ada'], TOTAL],
      plan.installments.map((line) => [
        formatDayFirst(line.dueDate),
        line.principal,
        line.interest,
        line.fees,
        line.total,
      ]),
    ),
    signatures(`Borrower / Mkopaji: ${loan.clientName}`, `For / Kwa niaba ya ${lender}`, 'Witness / Shahidi'),
  ];
}

/**
 * Records the handing over of the money, for the signatures of the one who receives it, the one
 * who pays and the one who authorises.
 */
function voucher(file: LoanFile): string[] {
  // principalAmount has to be read before netDisbursed, whose default refers to it. With no net
  // amount on file the whole loan counts as handed over and the fee comes to 0; with 500,000 lent
  // and 485,000 handed over, the fee line shows 15,000.
  const { principalAmount, netDisbursed = principalAmount, disbursedAt, disbursementMethod, clientName } = file.loan;
  const received = shillings(netDisbursed);
  return [
    borrower(file),
    facts(
      ['Paid out on / Tarehe ya kutolewa', formatDayFirst(disbursedAt)],
      ['Paid by / Njia ya malipo', wordFor(disbursementMethod)],
      ['Amount lent / Kiasi cha mkopo', shillings(principalAmount)],
      ['Less processing fee / Toa ada', charge(principalAmount - netDisbursed)],
      ['Amount handed over / Kilichotolewa', received],
    ),
    paragraph(`I confirm that I have received ${received} in full.`, `Nathibitisha kuwa nimepokea ${received} kamili.`),
    signatures(`Received by / Aliyepokea: ${clientName}`, 'Paid by / Aliyetoa', 'Authorised by / Aliyeidhinisha'),
  ];
}

/**
 * Covers the latest confirmed payment and no earlier one. The amounts show how that payment was
 * split, but the principal left is the loan's figure at the time of writing.
 */
function receipt(file: LoanFile): string[] {
  // The payments are in date order, so the last is the latest. A loan with none is refused, as
  // there is nothing to acknowledge.
  const payment =
    file.payments.at(-1) ??
    notYet(['No payment has been received on this loan yet.', 'Mkopo huu bado haujapokea malipo.']);
  // Insurance is kept apart from the payment's total and is added back for the amount received: a
  // total of 50,000 with 2,000 for insurance gives 52,000. Where none is recorded it counts as 0.
  const { insuranceApplied = 0 } = payment;
  return [
    borrower(file),
    facts(
      ['Payment / Malipo', `${payment.paymentNumber}, ${formatDayFirst(payment.paymentDate)}`],
      ['Paid by / Njia ya malipo', wordFor(payment.method)],
      ['Reference / Rejea', payment.reference],
    ),
    facts(
      ['Principal / Mtaji', charge(payment.principalApplied)],
      ['Interest / Riba', charge(payment.interestApplied)],
      ['Fees / Ada', charge(payment.feesApplied)],
      ['Penalty / Faini', charge(payment.penaltyApplied)],
      ['Insurance / Bima', charge(insuranceApplied)],
      ['Amount received / Kilichopokelewa', shillings(payment.totalAmount + insuranceApplied)],
    ),
    facts(['Principal left / Mtaji uliobaki', shillings(file.loan.outstandingPrincipal)]),
    signatures(`For / Kwa niaba ya ${file.lender}`),
  ];
}

/** Each letter gives less time than the last, and warns of more. */
function demand(daysToPay: number, ...warning: Words) {
  // The outer call fixes the days and the warning when TEMPLATES is built. This inner function
  // runs when a letter is asked for, so today() is the day of the letter and not the day the
  // program started.
  return (file: LoanFile): string[] => {
    const { loan, lender, lines, guarantors } = file;
    const { daysInArrears, dueNowSince, dueNowAmount, clientName } = loan;
    // Checked before any text is written, because a letter about 0 days of arrears would demand
    // what is not late.
    if (daysInArrears === 0) notYet(['This loan is not in arrears.', 'Mkopo huu haujachelewa.']);
    // An instalment that falls due today is included; later ones are left to the line for the
    // whole loan.
    const due = owedLines(lines).filter(({ dueDate }) => dueDate <= today());
    // The days to pay are counted from today: a first letter written on 3 March asks for payment
    // by 17 March, 14 days later.
    const [since, lastDay] = [dueNowSince, addDays(today(), daysToPay)].map(formatDayFirst);
    // The breakdown comes from the due instalments and the sum now due from the loan, so the two
    // have to follow the same rule on what is due. The last figure takes in the instalments still
    // to come. Guarantors are named as receiving a copy, but nothing is sent from here.
    return [
      borrower(file),
      `Dear / Ndugu ${clientName},`,
      paragraph(
        `Your loan has been in arrears since ${since}, which is ${counted(daysInArrears, 'day')}. Please pay ${shillings(dueNowAmount)} within ${daysToPay} days, by ${lastDay}.`,
        `Mkopo wako umechelewa kulipwa tangu ${since}, yaani siku ${daysInArrears}. Tafadhali lipa ${shillings(dueNowAmount)} ndani ya siku ${daysToPay}, hadi ${lastDay}.`,
      ),
      facts(
        ['Principal / Mtaji', charge(unpaid(due, 'principal'))],
        ['Interest / Riba', charge(unpaid(due, 'interest'))],
        ['Fees / Ada', charge(unpaid(due, 'fees'))],
        ['Penalty / Faini', charge(unpaid(due, 'penalty'))],
        ['Now due / Inayodaiwa sasa', shillings(dueNowAmount)],
        ['Owed on the whole loan / Deni lote', shillings(unpaid(lines))],
      ),
      paragraph(...warning),
      paragraph(
        'If you have paid in the meantime, please show us your receipt.',
        'Kama umeshalipa, tafadhali tuonyeshe risiti yako.',
      ),
      signatures(`For / Kwa niaba ya ${lender}`),
      facts(['Copy to / Nakala kwa', guarantors.map(nameOf).join(', ')]),
    ];
  };
}

/**
 * States that the loan is repaid and that guarantors and collateral are released, so it must not
 * be written while anything is still owed.
 */
function certificate(file: LoanFile): string[] {
  const { loan, lender, payments } = file;
  // The status decides, and the outstanding amount is not added up here. A loan in any other
  // status is refused.
  if (loan.status !== 'completed')
    notYet([
      'A no-objection certificate is issued once the loan is repaid in full.',
      'Cheti cha kutokuwa na deni hutolewa mkopo ukishalipwa wote.',
    ]);
  const amount = shillings(loan.principalAmount);
  // The date of the last confirmed payment is given as the day the loan was repaid, which again
  // relies on the payments being in date order.
  const [lentOn, repaidOn] = [loan.disbursedAt, payments.at(-1)?.paymentDate].map(formatDayFirst);
  return [
    borrower(file),
    paragraph(
      `${lender} certifies that the loan of ${amount}, paid out on ${lentOn}, was repaid in full on ${repaidOn}. Nothing is owed on it.`,
      `${lender} inathibitisha kuwa mkopo wa ${amount} uliotolewa tarehe ${lentOn} ulilipwa wote tarehe ${repaidOn}. Hakuna kinachodaiwa.`,
    ),
    paragraph(
      'Any guarantors and collateral are released, and we have no objection to the Borrower borrowing elsewhere.',
      'Tumewaachilia wadhamini na dhamana yoyote, nasi hatuna pingamizi Mkopaji akikopa kwingine.',
    ),
    signatures(`For / Kwa niaba ya ${lender}`),
  ];
}

/**
 * Shows the loan as it stands now, with its schedule and the payments so far. It has no refusal of
 * its own: a loan without payments gets a sentence in place of the second table.
 */
function statement(file: LoanFile): string[] {
  const { loan, payments } = file;
  // Fees and penalty share one column in both tables, so 2,000 and 500 show as 2,500. Missing
  // amounts in the schedule count as 0, which keeps the sums valid. What is left is the total less
  // what was paid: 55,000 less 20,000 leaves 35,000. The payments table prints totalAmount,
  // without the insurance that the receipt adds.
  return [
    borrower(file),
    facts(
      ['Amount lent / Kiasi cha mkopo', `${shillings(loan.principalAmount)}, ${formatDayFirst(loan.disbursedAt)}`],
      ['Status / Hali', wordFor(loan.status)],
      ['Repaid so far / Kilicholipwa', shillings(loan.totalRepaid)],
      ['Principal left / Mtaji uliobaki', shillings(loan.outstandingPrincipal)],
      ['Now due / Inayodaiwa sasa', shillings(loan.dueNowAmount)],
    ),
    table(
      [DUE_DATE, PRINCIPAL, INTEREST, CHARGES, TOTAL, ['Paid', 'Imelipwa'], ['Left', 'Imebaki']],
      (loan.schedule ?? []).map(({ dueDate, principal, interest, fees = 0, penalty = 0, total, totalPaid = 0 }) => [
        formatDayFirst(dueDate),
        principal,
        interest,
        fees + penalty,
        total,
        totalPaid,
        total - totalPaid,
      ]),
      'SCHEDULE / RATIBA',
    ),
    payments.length === 0
      ? 'No payments yet. / Bado hakuna malipo.'
      : table(
          [['Date', 'Tarehe'], ['Number', 'Namba'], PRINCIPAL, INTEREST, CHARGES, TOTAL],
          payments.map((one) => [
            formatDayFirst(one.paymentDate),
            one.paymentNumber,
            one.principalApplied,
            one.interestApplied,
            one.penaltyApplied + (one.feesApplied ?? 0),
            one.totalAmount,
          ]),
          'PAYMENTS / MALIPO',
        ),
  ];
}

/**
 * One document covers all the guarantors on file, as the clauses bind them together and each
 * alone.
 */
function guarantee(file: LoanFile): string[] {
  const { loan, lender, guarantors } = file;
  // Without this check the document would come out with clauses that bind nobody and the lender's
  // signature alone.
  if (guarantors.length === 0) notYet(['This loan has no guarantor.', 'Mkopo huu hauna mdhamini.']);
  // The guarantee names the principal that was lent, not what is still outstanding.
  const amount = shillings(loan.principalAmount);
  // Each guarantor gets a block of details here and a line to sign at the end: two guarantors make
  // two blocks and three signatures, the lender's being the last.
  return [
    borrower(file),
    ...guarantors.map((guarantor) =>
      facts(
        ['Guarantor / Mdhamini', nameOf(guarantor)],
        ['ID number / Kitambulisho', guarantor.nationalId],
        ['Phone / Simu', formatPhone(guarantor.phoneNumber)],
        ['Pledges / Anaweka dhamana', guarantor.collateralDescription],
      ),
    ),
    clauses(
      [
        `Each Guarantor guarantees to ${lender} the repayment of this loan of ${amount}, with its interest, fees and penalties.`,
        `Kila Mdhamini anadhamini kwa ${lender} malipo ya mkopo huu wa ${amount}, pamoja na riba, ada na faini zake.`,
      ],
      [
        'If the Borrower fails to pay, each Guarantor shall pay what is owed within fourteen days of a written demand.',
        'Mkopaji akishindwa kulipa, kila Mdhamini atalipa deni ndani ya siku kumi na nne baada ya kudaiwa kwa maandishi.',
      ],
      [
        'The Guarantors are liable together and each alone, until the loan is repaid in full.',
        'Wadhamini wanawajibika kwa pamoja na kila mmoja peke yake, hadi mkopo ulipwe wote.',
      ],
      [
        'Each Guarantor has read the loan agreement, or has had it explained, and signs freely.',
        'Kila Mdhamini amesoma mkataba wa mkopo au ameelezwa, na anasaini kwa hiari yake.',
      ],
    ),
    signatures(
      ...guarantors.map((guarantor) => `Guarantor / Mdhamini: ${nameOf(guarantor)}`),
      `For / Kwa niaba ya ${lender}`,
    ),
  ];
}

/**
 * The order matters, because generate takes the entry apart by position: the English title, the
 * Swahili title, then the writer. The titles go into the letterhead, so the writers do not repeat
 * them.
 */
type Template = readonly [title: string, swahili: string, write: (file: LoanFile) => string[]];

/** Each answers its blocks of text, or refuses where the document would say something untrue. */
export const TEMPLATES: Record<LoanDocumentType, Template> = {
  loan_agreement: ['Loan Agreement', 'Mkataba wa Mkopo', agreement],
  disbursement_voucher: ['Disbursement Voucher', 'Hati ya Utoaji', voucher],
  payment_receipt: ['Payment Receipt', 'Risiti ya Malipo', receipt],
  demand_letter_1: [
    'Demand Letter 1',
    'Barua ya Madai 1',
    demand(
      14,
      'If something keeps you from paying, please visit your loan officer, so that we can agree on a way forward.',
      'Kama kuna jambo linalokuzuia kulipa, tafadhali mwone afisa wako wa mikopo ili tukubaliane namna ya kuendelea.',
    ),
  ],
  demand_letter_2: [
    'Demand Letter 2',
    'Barua ya Madai 2',
    demand(
      10,
      'This is our second demand. If you do not pay, we will call on any guarantors and report the arrears to the credit reference bureau.',
      'Hili ni dai letu la pili. Usipolipa, tutadai wadhamini wowote na kutoa taarifa ya deni kwa taasisi ya kumbukumbu za mikopo.',
    ),
  ],
  demand_letter_final: [
    'Final Demand Letter',
    'Barua ya Mwisho ya Madai',
    demand(
      7,
      'This is our final demand. If you do not pay, the whole loan falls due and we will begin to recover it.',
      'Hili ni dai letu la mwisho. Usipolipa, mkopo wote utadaiwa kwa pamoja na tutaanza hatua za kuurejesha.',
    ),
  ],
  legal_notice: [
    'Legal Notice',
    'Notisi ya Kisheria',
    demand(
      14,
      'TAKE NOTICE that unless you pay in this time, we will without further notice enforce any security and sue you and any guarantors for all that is owed, with costs.',
      'FAHAMU kuwa usipolipa ndani ya muda huu, bila notisi nyingine tutatumia dhamana yoyote na kukushtaki wewe na wadhamini wowote kwa deni lote, pamoja na gharama.',
    ),
  ],
  noc_certificate: ['NOC Certificate', 'Cheti cha NOC', certificate],
  loan_statement: ['Loan Statement', 'Taarifa ya Mkopo', statement],
  guarantor_agreement: ['Guarantor Agreement', 'Mkataba wa Mdhamini', guarantee],
};
