/*
 * Plays the fiscal service without reaching a real one. `sendToDevice` checks the business and the
 * buyer, then answers with a verification code or an error, and `findAtDevice` tells afterwards
 * whether a filing without a reply went through. Nothing is stored: codes are hashed from record
 * ids, so both functions agree on them. The rest lists the providers, looks up TINs and prints a
 * receipt.
 */
import { createHash } from 'node:crypto';
import { inBoth } from '#contract/both-languages.ts';
import { DIRECT_PROVIDER, type FiscalProvider, type TinCheck } from '#contract/fiscal/device.ts';
import type { ReceiptPayload } from '#contract/fiscal/receipt.ts';
import type { Words } from '#contract/wording.ts';
import { readableIn, say } from '#server/platform/language.ts';
import { textPdf } from './text-pdf.ts';

/**
 * Counters and Z-report go together: the provider that keeps the counters itself sends the daily
 * report, so it is marked as not supporting one here.
 */
export const FISCAL_PROVIDERS: FiscalProvider[] = [
  {
    provider: 'totalvfd',
    displayName: 'TotalVFD',
    shortDescription: inBoth([
      'File through your TotalVFD account. It keeps the counters and sends the daily Z-report.',
      'Wasilisha kupitia akaunti yako ya TotalVFD. Inatunza hesabu na kutuma Ripoti ya Z ya kila siku.',
    ]),
    requiresExternalAccount: true,
    managesCountersExternally: true,
    supportsZReport: false,
    credentialFields: [
      {
        key: 'serial',
        label: inBoth(['Device serial', 'Namba ya kifaa']),
        required: true,
        placeholder: '10TZ100000',
      },
      {
        key: 'apiKey',
        label: inBoth(['API key', 'Ufunguo wa API']),
        secret: true,
        required: true,
        helpText: inBoth(['From your TotalVFD account.', 'Kutoka kwenye akaunti yako ya TotalVFD.']),
      },
    ],
  },
  {
    provider: DIRECT_PROVIDER,
    displayName: 'TRA Direct (EFDMS)',
    shortDescription: inBoth([
      'Issue receipts directly to TRA using your VFD certificate.',
      'Toa risiti moja kwa moja TRA kwa cheti chako cha VFD.',
    ]),
    requiresExternalAccount: false,
    managesCountersExternally: false,
    supportsZReport: true,
    credentialFields: [
      {
        key: 'certificate',
        label: inBoth(['Certificate', 'Cheti']),
        inputType: 'textarea',
        secret: true,
        required: true,
        helpText: inBoth([
          'The certificate that TRA issued, as Base64 text.',
          'Cheti kilichotolewa na TRA, kama maandishi ya Base64.',
        ]),
      },
      {
        key: 'certificatePassword',
        label: inBoth(['Certificate password', 'Nenosiri la cheti']),
        secret: true,
        required: true,
      },
    ],
  },
];

/** Buyers whose receipts make the sandbox misbehave once, so that the retry queue can be tried. */
export const TEST_TINS = { outage: '999-999-999', lostReply: '888-888-888' };

const BAD_TIN: Words = ['A TIN has nine digits.', 'TIN ina tarakimu tisa.'];

/**
 * Leaves only digits, so `999-999-999` and `999999999` compare as equal. A missing TIN becomes an
 * empty text.
 */
const digitsOf = (tin = '') => tin.replaceAll(/\D/g, '');
const isTin = (tin: string | undefined) => digitsOf(tin).length === 9;
const digest = (text: string) => createHash('sha256').update(text).digest('hex').toUpperCase();

interface Device {
  environment?: string | undefined;
  tin?: string | undefined;
}

interface Filing {
  receiptRecordId: string;
  requestPayload: ReceiptPayload;
  /** How often it has been sent before. */
  attempts: number;
}

/**
 * `mayPass` tells whether sending the same filing again can succeed: true for an outage, false
 * when the device or the buyer's TIN has to be corrected first.
 */
export type FilingOutcome = { verificationCode: string } | { error: string; message: Words; mayPass: boolean };

/**
 * Only 'production' is turned away, so an environment that is not set counts as the sandbox. This
 * comes before the TIN, so a live profile with a bad TIN hears about the environment.
 */
export function deviceObjection({ environment, tin }: Device): Words | undefined {
  if (environment === 'production')
    return [
      'The local server reaches no live fiscal service. Choose the sandbox.',
      'Seva ya ndani haifikii huduma halisi ya risiti. Chagua mfumo wa majaribio.',
    ];
  return isTin(tin)
    ? undefined
    : [`The business TIN is not valid. ${BAD_TIN[0]}`, `TIN ya biashara si sahihi. ${BAD_TIN[1]}`];
}

/**
 * The same profile gets the same serial each time: `SBX` and seven hexadecimal digits, ten
 * characters in all.
 */
export const deviceSerial = (profileId: string) => `SBX${digest(profileId).slice(0, 7)}`;

/** The code follows from the record, so a receipt that is sent twice is still filed once. */
const codeOf = ({ receiptRecordId }: Filing) => `SBX${digest(receiptRecordId).slice(0, 8)}`;

/**
 * A buyer without a TIN compares as an empty text, so it matches neither test TIN.
 */
const isBuyer = ({ requestPayload }: Filing, tin: string) => digitsOf(requestPayload.customerTin) === digitsOf(tin);

/**
 * The order of the checks decides which error is given. Objections that a retry cannot cure come
 * before the staged outage, so a bad business TIN is reported even for a test buyer.
 */
export function sendToDevice(device: Device, filing: Filing): FilingOutcome {
  const objection = deviceObjection(device);
  if (objection) return { error: 'tra_vfd_device_refused', message: objection, mayPass: false };

  const { customerTin } = filing.requestPayload;
  // A receipt needs no buyer's TIN, so a missing or empty one passes. One that is given must have
  // nine digits: `123-456-78` is refused.
  if (customerTin && !isTin(customerTin)) {
    const message: Words = [`The customer's TIN is not valid. ${BAD_TIN[0]}`, `TIN ya mteja si sahihi. ${BAD_TIN[1]}`];
    return { error: 'tra_vfd_invalid_tin', message, mayPass: false };
  }
  // Both test buyers fail in the same way on the first sending, and with `attempts` at 1 they get
  // a code. What sets them apart is the answer of `findAtDevice`.
  if (filing.attempts === 0 && Object.values(TEST_TINS).some((tin) => isBuyer(filing, tin))) {
    return {
      error: 'tra_vfd_unreachable',
      message: ['The fiscal service did not answer.', 'Huduma ya risiti haikujibu.'],
      mayPass: true,
    };
  }
  return { verificationCode: codeOf(filing) };
}

/** The code of a receipt that was filed although its reply never arrived. */
export function findAtDevice(filing: Filing): string | undefined {
  // After one failed sending, `888-888-888` yields the code that another sending would give, so
  // the caller can take it without filing again. `999-999-999` yields undefined, as that filing
  // never arrived.
  return filing.attempts > 0 && isBuyer(filing, TEST_TINS.lostReply) ? codeOf(filing) : undefined;
}

/**
 * The VAT number is made from the last six digits: `123-456-789` gives `40-456789-S`.
 */
export function lookUpTin(tin: string): TinCheck {
  return isTin(tin)
    ? {
        eligible: true,
        name: say(['Sandbox taxpayer', 'Mlipakodi wa majaribio']),
        vrn: `40-${digitsOf(tin).slice(3)}-S`,
      }
    : { eligible: false, message: say(BAD_TIN) };
}

/**
 * Padding, wrapping and the ruled lines all derive from this width, counted in characters.
 */
const ROLL_WIDTH = 40;
const RULE = '-'.repeat(ROLL_WIDTH);
const shillings = (amount: number) =>
  amount.toLocaleString('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 });

/** A value that does not fit beside its label stands on the rows below. */
function spread(label: string, value = ''): string[] {
  // The value is pushed to the right edge: `VAT` takes 3 characters, so `1,800.00` is padded to 37
  // and the row is 40 wide.
  if (label.length + value.length <= ROLL_WIDTH) return [label + value.padStart(ROLL_WIDTH - label.length)];
  // A text of 50 characters gives rows of 40 and 10. An empty text matches nothing and gives no
  // row, hence the fallback.
  const rows = (text: string) => text.match(new RegExp(`.{1,${ROLL_WIDTH}}`, 'g')) ?? [];
  return [...rows(label), ...rows(value).map((row) => row.padStart(ROLL_WIDTH))];
}

/** What the authority's portal would print for a receipt. */
export function portalReceiptPdf(seller: string, verificationCode: string, given: ReceiptPayload) {
  const payload = readableIn(given);
  // Missing totals print as 0.00. VAT is the difference of the two: 118,000 less 100,000 prints as
  // 18,000.00.
  const { totalTaxInclusive = 0, totalTaxExclusive = 0 } = payload.totals ?? {};
  return textPdf([
    '*** SANDBOX: NOT A LEGAL RECEIPT ***',
    ...spread(seller),
    RULE,
    ...spread('Customer ', payload.customerName),
    ...spread('Customer TIN', payload.customerTin),
    RULE,
    ...(payload.lines ?? []).flatMap(({ description, quantity, unitPrice }) => [
      ...spread(description),
      ...spread(`  ${quantity} x ${shillings(unitPrice)}`, shillings(quantity * unitPrice)),
    ]),
    RULE,
    ...spread('Total before VAT', shillings(totalTaxExclusive)),
    ...spread('VAT', shillings(totalTaxInclusive - totalTaxExclusive)),
    ...spread('TOTAL (TZS)', shillings(totalTaxInclusive)),
    RULE,
    ...spread('Verification code', verificationCode),
  ]);
}
