/*
 * Turns a stored message template into flat form values and turns edited values back into a
 * payload. valuesOf fills gaps with defaults, and payloadOf trims, drops blanks and adds the
 * header last. In between, samples are keyed by variable number, while the payload holds them as
 * plain lists in the order placeholderNumbers gives.
 */
import type { TemplatePayload } from '#contract/social-media/template-payload.ts';
import { placeholderNumbers } from '#contract/social-media/whatsapp-template.ts';

/** By the variable's number, so that more text never moves or loses a sample. */
export type Samples = Partial<Record<number, string>>;

function samplesOf(text: string | undefined, examples: string[] = []): Samples {
  // With numbers [1, 3] and examples ['Asha', 'Friday'] this gives { 1: 'Asha', 3: 'Friday' }. A
  // number without an example maps to undefined.
  return Object.fromEntries(placeholderNumbers(text).map((number, index) => [number, examples[index]]));
}

export function valuesOf(payload: Partial<TemplatePayload> = {}) {
  return {
    name: payload.name ?? '',
    category: payload.category || 'UTILITY',
    language: payload.language || 'en',
    headerType: payload.headerType || 'NONE',
    headerText: payload.headerText ?? '',
    headerSampleUrl: payload.headerSampleUrl ?? '',
    headerSamples: samplesOf(payload.headerText, payload.headerExample),
    bodyText: payload.bodyText ?? '',
    bodySamples: samplesOf(payload.bodyText, payload.bodyExample),
    footerText: payload.footerText ?? '',
  };
}

export type TemplateValues = ReturnType<typeof valuesOf>;

function examplesFor(text: string, samples: Samples): string[] | undefined {
  // A missing sample becomes '' instead of being skipped, so later samples keep their position.
  const examples = placeholderNumbers(text).map((number) => samples[number]?.trim() ?? '');
  return examples.length > 0 ? examples : undefined;
}

function headerOf({
  headerType,
  headerText,
  headerSamples,
  headerSampleUrl,
}: TemplateValues): Partial<TemplatePayload> {
  if (headerType === 'NONE') return {};
  // Header text left over from an earlier choice of type is not sent with a media header.
  if (headerType !== 'TEXT') return { headerType, headerSampleUrl: headerSampleUrl.trim() || undefined };
  return headerText.trim()
    ? { headerType, headerText: headerText.trim(), headerExample: examplesFor(headerText, headerSamples) }
    : {};
}

export function payloadOf(values: TemplateValues): TemplatePayload {
  return {
    name: values.name.trim().toLowerCase().replaceAll(/\s+/g, '_'),
    category: values.category,
    language: values.language,
    bodyText: values.bodyText.trim(),
    bodyExample: examplesFor(values.bodyText, values.bodySamples),
    footerText: values.footerText.trim() || undefined,
    ...headerOf(values),
  };
}
