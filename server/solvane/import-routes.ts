/*
 * Brings a guest list from a spreadsheet into an event and hands out a sample file to fill in. The
 * rows are first read and matched against the known guests as a whole, then written one by one: a
 * recognised person is updated, another is inserted, and a paid total becomes a payment for the
 * part not yet recorded. A row that cannot be read is reported back and does not stop the others.
 */
import * as v from 'valibot';
import { today } from '#contract/calendar-day.ts';
import { optionalLongText, requiredName } from '#contract/field-shapes.ts';
import { CSV_MEDIA_TYPE, writeCsv } from '#contract/files/csv.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { DEFAULT_GROUP, groupKeyOf, type ImportFailure, paidOf } from '#contract/solvane/guest.ts';
import { importSample } from '#contract/solvane/import-sample.ts';
import { correctionsOf, listedPhones, personKey, recogniseGuests } from '#contract/solvane/same-guest.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { phoneNumber, shillings } from './input-shapes.ts';
import { recordPayment } from './payment-routes.ts';
import { guests, openEvent } from './records.ts';
import { standingOf } from './standing.ts';
import { noteActivity } from './trail.ts';

const cell = v.optional(v.string());
const figure = v.optional(v.union([v.number(), v.string()]));

/**
 * Deliberately loose: cells may be missing or malformed here, so that one bad value fails its own
 * row in rowShape and not the whole request.
 */
const importInput = v.object({
  locale: v.optional(v.picklist(['en', 'sw']), 'sw'),
  rows: v.array(
    v.object({
      fullName: cell,
      phone: cell,
      pledgeAmountTzs: figure,
      amountPaidTzs: figure,
      guestGroup: cell,
      notes: cell,
    }),
  ),
});

/**
 * The keys are the field names of rowShape, since the message is looked up by the path of a row's
 * first issue. A field added there needs an entry here.
 */
const PROBLEMS: Record<string, { en: string; sw: string }> = {
  fullName: { en: 'The name is missing.', sw: 'Jina halipo.' },
  phone: { en: 'The phone number is not valid.', sw: 'Namba ya simu si sahihi.' },
  pledgeAmountTzs: { en: 'The pledge is not an amount.', sw: 'Ahadi si kiasi sahihi.' },
  amountPaidTzs: { en: 'The paid amount is not an amount.', sw: 'Kiasi kilicholipwa si sahihi.' },
  guestGroup: { en: 'This event has no such group.', sw: 'Tukio hili halina kundi hilo.' },
  notes: { en: 'The notes are too long.', sw: 'Maelezo ni marefu mno.' },
};

function rowShape(event: FamilyEvent) {
  // The second v.string() in the guestGroup pipe checks the result of this lookup, so a typed
  // group that resolves to no key becomes an issue of that field.
  const keyOf = (typed: string) => groupKeyOf(event.settings, typed);
  return v.object({
    fullName: requiredName(),
    phone: v.optional(phoneNumber),
    pledgeAmountTzs: v.optional(shillings),
    amountPaidTzs: v.optional(shillings),
    guestGroup: v.optional(v.pipe(v.string(), v.transform(keyOf), v.string())),
    notes: optionalLongText,
  });
}

type FileRow = v.InferOutput<typeof importInput>['rows'][number];

/** The notes keep the further numbers. */
function withOneNumber({ phone, notes, ...row }: FileRow): FileRow {
  // With two numbers in the cell, the first becomes the phone and the second is appended to the
  // notes after " · ". Where nothing is left to note, the field is undefined, not an empty text.
  const [first, ...others] = listedPhones(phone);
  return { ...row, phone: first, notes: [notes, ...others].filter(Boolean).join(' · ') || undefined };
}

function importGuests(context: MemberContext, event: FamilyEvent, { rows, locale }: v.InferOutput<typeof importInput>) {
  const shape = rowShape(event);
  // The corrections and the directory are both built before the first write, from the guests as
  // they stood and from the readable rows together.
  const correct = correctionsOf(guests.of(context, event));
  const readRows = rows.map((raw) => ({ raw, read: v.safeParse(shape, withOneNumber(raw)) }));
  const people = readRows.flatMap(({ read }) => (read.success ? [correct(read.output)] : []));
  const directory = recogniseGuests(standingOf(context, event).guests, people);
  const errors: ImportFailure[] = [];
  let created = 0;

  for (const [place, { raw, read }] of readRows.entries()) {
    if (!read.success) {
      // The header is the file's first row.
      errors.push({ row: place + 2, message: PROBLEMS[v.getDotPath(read.issues[0]) ?? '']?.[locale], raw });
      continue;
    }
    // The paid amount is split off because it belongs in a payment, not in the guest record. A
    // missing one counts as 0.
    const { amountPaidTzs = 0, ...input } = correct(read.output);
    const known = directory.get(personKey(input));
    // A row without a phone keeps the known number. Typed notes replace the old ones, but notes
    // made up only of further numbers are used just where the guest had none.
    const guest = known
      ? guests.update(context, known.id, {
          ...input,
          phone: input.phone || known.phone,
          notes: raw.notes ? input.notes : known.notes || input.notes,
        })
      : guests.insert(context, { guestGroup: DEFAULT_GROUP, ...input, eventId: event.id });
    if (!known) created += 1;

    // The file tells a total, so only what is not yet recorded becomes a payment.
    const recorded = known ? paidOf(known) : 0;
    // With 30000 recorded and 50000 in the file, a payment of 20000 is added. With 20000 in the
    // file the difference is negative and nothing is recorded or taken back.
    const amountTzs = amountPaidTzs - recorded;
    if (amountTzs > 0)
      recordPayment(context, event, { guestId: guest.id, amountTzs, method: 'other', paidAt: today() });
    // A later row with the same key then finds this guest and the total reached so far, so a
    // person listed twice at 50000 is not inserted or credited twice.
    directory.set(personKey(input), { ...guest, amountPaidTzs: Math.max(recorded, amountPaidTzs) });
  }
  // Rows are counted, not people: of 10 rows with 3 created and 1 failed, 6 count as updated,
  // including repeats of a person created by this import.
  return { created, updated: rows.length - created - errors.length, errors };
}

export const importRoutes = [
  serve('POST /solvane/events/:eventId/guests/import', { body: importInput }, (context) => {
    const event = openEvent(context);
    const result = importGuests(context, event, context.body);
    noteActivity(context, event, 'guest.import', { label: String(result.created + result.updated) });
    return result;
  }),

  serve('GET /solvane/events/:eventId/guests/import-template', (context) => {
    openEvent(context);
    // Any locale other than "en" gives the Swahili sample.
    const sample = importSample(context.query.locale === 'en' ? 'en' : 'sw');
    return new Response(writeCsv(sample), { headers: { 'content-type': CSV_MEDIA_TYPE } });
  }),
];
