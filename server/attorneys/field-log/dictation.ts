/*
 * Turns dictated English or Swahili into values for a log form, using patterns and word lists.
 * `fillFromDictation` is the way in and hands the words to `askModel` together with `fill`. That
 * function either reads one number as the answer to a follow-up question, or has `fieldsOf` fill
 * the whole form and then asks for a missing duration or amount. Nothing is saved here: the reply
 * only carries suggested fields.
 */
import * as v from 'valibot';
import type { CatalogEntry, DictatedFields, DictationReply } from '#contract/attorneys/field-log/field-log.ts';
import { longText, optionalText } from '#contract/field-shapes.ts';
import { askModel } from '#server/outside/language-model.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';

const entries = v.pipe(
  v.array(v.object({ id: v.string(), label: v.string(), clientId: optionalText })),
  v.maxLength(200),
);

/**
 * `currentFields` has no declared keys, so Valibot strips whatever it holds. Its presence alone is
 * the signal that this is a follow-up answer.
 */
export const dictationInput = v.object({
  formKind: v.picklist(['activity', 'time', 'expense', 'hearing']),
  transcript: longText,
  audioBase64: v.optional(v.string()),
  context: v.object({ locale: v.string() }),
  catalog: v.object({ matters: entries, clients: entries }),
  currentFields: v.optional(v.object({})),
});
type Dictation = v.InferOutput<typeof dictationInput>;

/**
 * The first matching row wins, wherever its word stands in the text, so the order is a ranking.
 * "Called the registry" is a `call`, and "Met at the court" is `court`.
 */
const KIND_WORDS: [kind: string, words: RegExp][] = [
  ['call', /\b(called|phoned|call|simu)\b/iu],
  ['institution', /\b(registry|brela|masjala)\b/iu],
  ['court', /\b(court|mahakama\w*)\b/iu],
  ['meeting', /\b(met|meeting|mkutano|kikao)\b/iu],
  ['field_visit', /\b(visit\w*|ziara|tembelea)\b/iu],
  ['drafting', /\b(draft\w*|kuandaa)\b/iu],
  ['research', /\b(research\w*|utafiti)\b/iu],
];

const NEXT = /^(next|then|kisha|hatua)\b/iu;

/**
 * Adds the first hours and the first minutes mentioned: "1.5 hours and 20 minutes" gives 90 + 20 =
 * 110, and "masaa 2 dakika 30" gives 150. A total of zero becomes undefined, which `fill` takes as
 * not said.
 */
function minutesIn(text: string): number | undefined {
  // Each pattern has one group for the number before the unit and one for the number after it.
  // `find(Boolean)` takes whichever matched.
  const found = (pattern: RegExp) => Number(pattern.exec(text)?.slice(1).find(Boolean) ?? 0);
  const hours = found(/(\d+(?:\.\d+)?)\s*(?:hours?|hrs?)\b|\b(?:saa|masaa)\s+(\d+)/iu);
  return Math.round(hours * 60 + found(/(\d+)\s*min(?:ute)?s?\b|\bdakika\s+(\d+)/iu)) || undefined;
}

/**
 * Takes the largest number as the amount: "Paid 15,000 for 2 copies" gives 15000. The leading 0
 * keeps `Math.max` from returning -Infinity when there are no digits, and then turns into
 * undefined.
 */
function amountIn(text: string): number | undefined {
  const amounts = (text.match(/\d[\d,]*/gu) ?? []).map((digits) => Number(digits.replaceAll(',', '')));
  return Math.max(0, ...amounts) || undefined;
}

/** A case is named by its number or by its title. */
function spokenOf(text: string, catalog: CatalogEntry[]): CatalogEntry | undefined {
  // A label whose first word holds a digit is also split: "HC-12/2024 Mrisho v Bahari" can be
  // named whole, as "HC-12/2024" or as "Mrisho v Bahari". The first catalog entry that fits wins.
  const names = (label: string) => [label, ...(/^(\S*\d\S*) (.+)$/u.exec(label)?.slice(1) ?? [])];
  return catalog.find(({ label }) => names(label).some((name) => text.toLowerCase().includes(name.toLowerCase())));
}

/**
 * Sentences that open with a word like "next" become the next steps; of the others, the first is
 * kept apart from the rest. "Met Asha. She agreed. Next file the reply." gives "Met Asha.", "She
 * agreed." and "Next file the reply."
 */
function fieldsOf({ formKind, transcript, catalog }: Dictation): DictatedFields {
  // The split needs white space after the mark, so "2.5 hours" stays whole.
  const sentences = transcript.split(/(?<=[.!?])\s+/u);
  const [first, ...rest] = sentences.filter((sentence) => !NEXT.test(sentence));
  const nextSteps = sentences.filter((sentence) => NEXT.test(sentence)).join(' ') || undefined;
  const more = rest.join(' ') || undefined;
  // Three outcomes: undefined when billing is not mentioned, false for "non-billable", "not
  // billable" or "haitozwi", and true otherwise. The negative needs its own test because it
  // contains "billable" too.
  const billable = /billable|inatozwa|haitozwi/iu.test(transcript)
    ? !/no[nt].billable|haitozwi/iu.test(transcript)
    : undefined;

  if (formKind === 'time') return { narrative: transcript, minutes: minutesIn(transcript), billable };
  if (formKind === 'expense') return { description: transcript, amountTzs: amountIn(transcript), billable };
  if (formKind === 'hearing') return { summary: first, actionsTaken: more, nextSteps };
  // The matched case's client takes precedence. Client names are searched only when no case
  // matched or the matched one has no client.
  const matter = spokenOf(transcript, catalog.matters);
  return {
    purpose: first,
    findings: more,
    nextSteps,
    billable,
    kind: KIND_WORDS.find(([, words]) => words.test(transcript))?.[0],
    durationMinutes: minutesIn(transcript),
    matterId: matter?.id,
    clientId: matter?.clientId ?? spokenOf(transcript, catalog.clients)?.id,
  };
}

function fill(dictation: Dictation): DictationReply {
  const { formKind, transcript, context, currentFields } = dictation;
  const asked = (english: string, swahili: string) => (context.locale === 'sw' ? swahili : english);
  if (currentFields) {
    // A follow-up answer may be a bare number. For time, "2 hours" gives 120, while "45" has no
    // unit and falls back to 45 minutes.
    const number = amountIn(transcript);
    return { fields: formKind === 'expense' ? { amountTzs: number } : { minutes: minutesIn(transcript) ?? number } };
  }
  const fields = fieldsOf(dictation);
  if (formKind === 'time' && !fields.minutes)
    return { fields, question: asked('How long did it take?', 'Ilichukua muda gani?') };
  if (formKind === 'expense' && !fields.amountTzs)
    return { fields, question: asked('How much did it cost?', 'Iligharimu kiasi gani?') };
  return { fields };
}

/** The sandbox hears no recording: it reads the words that came with it. */
export function fillFromDictation(context: TenantContext, { audioBase64, ...dictation }: Dictation): DictationReply {
  // A transcript takes precedence over a recording sent with it, and the audio is left out of what
  // is passed on.
  if (dictation.transcript) return askModel(context, dictation, fill);
  return audioBase64
    ? refuse(422, 'dictation_audio_unsupported', [
        'The sandbox cannot hear recordings.',
        'Mfumo wa majaribio hauwezi kusikia rekodi.',
      ])
    : refuse(400, 'dictation_transcript_or_audio_required', [
        'Nothing was said or typed.',
        'Hakuna kilichosemwa wala kuandikwa.',
      ]);
}
