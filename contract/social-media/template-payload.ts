import { placeholderNumbers } from './whatsapp-template.ts';

/** A template as it is submitted for review, or kept as a draft. */
export interface TemplatePayload {
  name: string;
  category: string;
  language: string;
  bodyText: string;
  bodyExample?: string[] | undefined;
  footerText?: string | undefined;
  headerType?: string | undefined;
  headerText?: string | undefined;
  headerExample?: string[] | undefined;
  headerSampleUrl?: string | undefined;
}

export interface TemplateDraft {
  draftId: string;
  payload: TemplatePayload;
}

const lacksSamples = (text: string | undefined, samples: string[] = []) =>
  placeholderNumbers(text).some((_, index) => !samples[index]);

/** The first rule of a submission that the template breaks, in English and in Swahili. A draft may break any. */
export function submissionProblem(payload: TemplatePayload): [english: string, swahili: string] | undefined {
  const { name, bodyText, headerType } = payload;
  if (!/^[a-z0-9_]{1,512}$/.test(name)) {
    return [
      'Name: lowercase letters, numbers and underscores only',
      'Jina: herufi ndogo, tarakimu na mistari ya chini pekee',
    ];
  }
  if (!bodyText) return ['Enter the template body', 'Andika ujumbe wa kiolezo'];
  if (lacksSamples(bodyText, payload.bodyExample)) {
    return ['Fill in a sample value for every body variable', 'Jaza mfano kwa kila nafasi ya ujumbe'];
  }
  if (lacksSamples(payload.headerText, payload.headerExample)) {
    return ['Fill in a sample value for every header variable', 'Jaza mfano kwa kila nafasi ya kichwa'];
  }
  if (headerType && headerType !== 'TEXT' && !payload.headerSampleUrl) {
    return ['Add a public sample URL for the media header', 'Weka kiungo cha wazi cha mfano wa faili la kichwa'];
  }
  return undefined;
}
