/*
 * Builds sample letters for a mailbox in the sandbox: a run of everyday business mail, and a fixed
 * set of notable letters spread over the folders. Nothing is random. Everyday letters are picked
 * from short lists by their index, so the same counts give the same senders, subjects and texts.
 * Dates are counted back from the present clock, so the letters look recent whenever they are
 * made.
 */
import { now } from '#contract/clock.ts';
import { HOUR_MS } from '#contract/durations.ts';
import { FLAGGED, SEEN } from '#contract/mail/letter.ts';
import type { ArrivingLetter } from '#server/outside/hosting/letters.ts';
import { FOLDERS } from '#server/outside/hosting/mailboxes.ts';
import { textPdf } from '#server/outside/text-pdf.ts';

/**
 * The notable letters refer to some of these by position, so a new sender belongs at the end.
 * Reordering would put a different name above texts that are already signed.
 */
const SENDERS = [
  'Juma Hassan <juma@jumabuilders.test>',
  'Grace Mollel <grace@merucontractors.test>',
  'Pwani Cement Sales <orders@pwanicement.test>',
  'Rehema Said <rehema@baharihotels.test>',
  'Baraka Mwakyusa <baraka@nyandasteel.test>',
  'Upendo Kimaro <upendo@tumainischool.test>',
  'Salim Omary <salim@safirilogistics.test>',
];

const GOODS = [
  'roofing sheets',
  'cement',
  'steel bars',
  'wall paint',
  'PVC pipes',
  'floor tiles',
  'water tanks',
  'nails',
];

type Wording = (goods: string, number: number) => [subject: string, text: string];

/**
 * The second wording is the purchase order, and everydayLetters relies on that position when it
 * attaches an order sheet.
 */
const WORDINGS: Wording[] = [
  (goods) => [`Price enquiry: ${goods}`, `Please send your best price for ${goods}, delivered to our site in Tegeta.`],
  (goods, number) => [
    `Purchase order PO-${number}`,
    `Our order for ${goods} is approved. Kindly confirm the delivery day.`,
  ],
  (goods, number) => [
    `Malipo ya ankara INV-${number}`,
    `Habari, tumelipa ankara ya ${goods} kwa benki leo. Tunaomba risiti.`,
  ],
  (goods, number) => [`Delivery note DN-${number}`, `The lorry with the ${goods} left our yard this morning.`],
  (goods) => [`Stock of ${goods} in Arusha`, `Do you hold enough ${goods} at the Arusha branch for next week?`],
];

/**
 * Body of the one sample letter that has HTML and no plain text. It has a table layout, inline
 * styles, a remote picture and a link, so a reader of mail has something real to display.
 */
const NEWSLETTER = `<table width="640" cellpadding="20" cellspacing="0" style="font-family:Arial,sans-serif;color:#333333;border:1px solid #dddddd">
  <tr><td bgcolor="#0b3d6e" style="color:#ffffff;font-size:22px"><b>Builders Weekly</b></td></tr>
  <tr><td bgcolor="#ffffff"><h2 style="color:#000064;margin-top:0">This week in building</h2>
    <img src="https://buildersweekly.test/site.jpg" alt="A building site in Dodoma" width="320">
    <p>A 50 kg bag of cement now averages <b>TSh 16,500</b> in Dar es Salaam.</p>
    <p>Steel holds steady, and timber is up 4%. <a href="https://buildersweekly.test/prices">See all prices</a></p></td></tr>
  <tr><td bgcolor="#f3f5f8" style="font-size:12px;color:#666666">You get this letter because you subscribed.</td></tr>
</table>`;

/**
 * The same number and quantities appear in the letter that carries this PDF, and the price of
 * 15,800 is also in its price list, so change them together.
 */
const PROFORMA = [
  'PWANI CEMENT LTD',
  'Proforma invoice PF-2291',
  '',
  '900 bags x 15,800 = 14,220,000',
  'Valid for 14 days',
];

const hoursAgo = (hours: number) => new Date(now().getTime() - hours * HOUR_MS).toISOString();
/**
 * Wraps round at the end of the list, so index 9 in a list of 7 gives the item at 2. The result is
 * undefined only for an empty list or a negative index.
 */
const pick = <Item>(items: Item[], index: number) => items[index % items.length];

/**
 * Rows are joined as they are, without quoting, so a comma inside a cell would start a new column.
 */
function sheet(filename: string, rows: string[]) {
  return [{ filename, contentType: 'text/csv', data: Buffer.from(rows.join('\n')).toString('base64') }];
}

/** Ordinary business of the past weeks, oldest first. The newest `unread` have not been read. */
export function everydayLetters(count: number, unread: number): ArrivingLetter[] {
  return Array.from({ length: count }, (_, index) => {
    // Age runs from count down to 1, so the first letter is the oldest. With a count of 4 and 1
    // unread, the ages are 4, 3, 2 and 1, and only the last lacks the SEEN flag.
    const age = count - index;
    // The count shifts the choice of sender, so mailboxes filled with different counts need not
    // start with the same one. The lists hold 7 senders, 8 goods and 5 wordings, so a combination
    // comes back only after 280 letters.
    const from = pick(SENDERS, index + count) ?? '';
    const goods = pick(GOODS, index) ?? '';
    const [subject, text] = pick(WORDINGS, index)?.(goods, 2400 + index) ?? [];
    // The newest letter is 31.3 hours old, which keeps this run behind the conversation that
    // starts 19 hours ago. A sheet goes with index 1, 6, 11 and so on, where the wording is a
    // purchase order: index 1 has PO-2401 in both the subject and the file name, for 41 of cement.
    return {
      from,
      subject,
      bodyText: `${text}\n\n${from.split(' <')[0]}`,
      date: hoursAgo(20 + age * 11.3),
      flags: [age > unread && SEEN, index % 13 === 0 && FLAGGED].filter((flag) => flag !== false),
      attachments: index % 5 === 1 ? sheet(`PO-${2400 + index}.csv`, ['Item,Quantity', `${goods},${40 + index}`]) : [],
    };
  });
}

/**
 * One thread of five letters from the same sender, sent 19, 15, 11, 7 and 3 hours ago. Only the
 * newest is unread.
 */
function conversation(mailbox: string): ArrivingLetter[] {
  const subject = 'Quotation for the Kigamboni clinic';
  const turns = [
    'We are tendering for the Kigamboni clinic. Could you quote for the attached bill of quantities?',
    'Thank you for the quotation. Can you do better on the roofing sheets if we take all 640?',
    'Our engineer asks whether the steel bars come with a mill certificate.',
    'The certificate is in order. What is your lead time for the first half?',
    'We have won the tender. Please reserve the first delivery for Monday.',
  ];
  const idOf = (turn: number) => `<clinic-${turn}@merucontractors.test>`;
  const quote = `\n\nOn Monday, Kilimanjaro Hardware <${mailbox}> wrote:\n> Dear Grace, our answer is attached.`;
  // Each reply lists the ids of all turns before it, oldest first, as mail programs do to hold a
  // thread together. The first has no references, no Re: and no quoted text, but it alone carries
  // the bill of quantities.
  return turns.map((text, turn) => ({
    from: SENDERS[1],
    subject: turn === 0 ? subject : `Re: ${subject}`,
    messageId: idOf(turn),
    references: turns.slice(0, turn).map((_, earlier) => idOf(earlier)),
    bodyText: `Dear Neema,\n\n${text}\n\nGrace Mollel\nMeru Contractors${turn > 0 ? quote : ''}`,
    date: hoursAgo(19 - turn * 4),
    flags: turn < turns.length - 1 ? [SEEN] : [],
    attachments:
      turn === 0 ? sheet('Bill of quantities.csv', ['Item,Quantity', 'Roofing sheets,640', 'Cement,900']) : [],
  }));
}

/** The newest letters of the main mailbox, and something in each of its folders, Tenders included. */
export function notableLetters(mailbox: string): ArrivingLetter[] {
  // Shared by the sent letter and the draft, which come from the mailbox itself and count as read.
  const own = { from: `Kilimanjaro Hardware <${mailbox}>`, flags: [SEEN] };
  // The list is not sorted by date. The archive gets four read everyday letters, between 31.3 and
  // 65.2 hours old, by adding a folder to each.
  return [
    ...conversation(mailbox),
    {
      from: 'Builders Weekly <news@buildersweekly.test>',
      subject: 'Cement prices ease as the short rains end',
      bodyHtml: NEWSLETTER,
      listUnsubscribe: 'mailto:leave@buildersweekly.test',
      date: hoursAgo(2),
      flags: [SEEN],
    },
    {
      from: SENDERS[2],
      cc: 'Pwani Cement Accounts <accounts@pwanicement.test>',
      subject: 'Proforma PF-2291 and this month’s prices',
      bodyText: 'Dear Neema,\n\nThe proforma for 900 bags is attached, with our price list.\n\nPwani Cement Sales',
      attachments: [
        { filename: 'PF-2291.pdf', contentType: 'application/pdf', data: textPdf(PROFORMA).toString('base64') },
        ...sheet('Price list.csv', ['Grade,Price', '32.5N,15800', '42.5R,17400']),
      ],
      date: hoursAgo(1.5),
      flags: [SEEN],
    },
    {
      from: 'Umoja Bank <alerts@umojabank.test>',
      subject: 'Your sign-in code',
      bodyText: 'Your code: 482913\n\nIt expires in 10 minutes. Never share it.',
      date: hoursAgo(0.6),
    },
    {
      ...own,
      folder: FOLDERS.sent,
      to: SENDERS[0],
      subject: 'Your statement',
      bodyText: 'Dear Juma, your account is settled. Asante.',
      date: hoursAgo(30),
    },
    {
      ...own,
      folder: FOLDERS.drafts,
      to: SENDERS[2],
      subject: 'Next month’s cement',
      bodyText: 'We expect to need 1,200 bags',
      date: hoursAgo(8),
    },
    {
      folder: FOLDERS.junk,
      from: 'Prize Desk <win@luckydraw.test>',
      subject: 'You have won!',
      bodyText: 'Send a fee to claim your prize.',
      date: hoursAgo(50),
    },
    {
      folder: FOLDERS.trash,
      from: 'Office Deals <offers@officedeals.test>',
      subject: 'Half price on printer ink until Friday',
      bodyText: 'Order before Friday and we deliver free in Dar es Salaam.',
      date: hoursAgo(76),
      flags: [SEEN],
    },
    {
      folder: 'Tenders',
      from: 'Procurement Unit <tenders@ilalacouncil.test>',
      subject: 'Tender 14/2026: roofing for four classrooms',
      bodyText:
        'Bids for 1,150 roofing sheets with ridges and nails close at 10:00 on the last Friday of the month.\n\nIlala Council, Procurement Unit',
      date: hoursAgo(64),
      flags: [SEEN, FLAGGED],
    },
    {
      folder: 'Tenders',
      from: SENDERS[5],
      subject: 'Invitation to quote: paint for the hostel',
      bodyText: 'Kindly quote for 60 buckets of emulsion and 25 of gloss, delivered to the school.\n\nUpendo Kimaro',
      date: hoursAgo(118),
      flags: [SEEN],
    },
    ...everydayLetters(4, 0).map((letter) => ({ ...letter, folder: FOLDERS.archive })),
  ];
}
