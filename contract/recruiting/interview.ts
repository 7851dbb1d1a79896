/*
 * Checks the details of a planned interview and derives from them the type of the stored one,
 * which adds an id, a status and a creation time. The video provider list serves both an interview
 * and the state of a tenant's connections.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { optionalLongText, requiredLongText } from '#contract/field-shapes.ts';

export const videoProvider = v.picklist(['zoom', 'google_meet']);

export type VideoProvider = v.InferOutput<typeof videoProvider>;

export interface VideoConnection {
  provider: VideoProvider;
  connected: boolean;
  configured: boolean;
  accountEmail?: string;
}

/**
 * The time needs a zone, such as `2030-05-01T09:00:00Z`. A length that is left out becomes 30
 * minutes; 5 and 600 still pass. A meeting link may be left out, but empty text fails its pattern.
 */
export const interviewInput = v.object({
  candidateId: requiredLongText,
  requisitionId: requiredLongText,
  scheduledAt: v.pipe(v.string(), v.isoTimestamp()),
  durationMinutes: v.optional(v.pipe(v.number(), v.integer(), v.minValue(5), v.maxValue(600)), 30),
  mode: v.picklist(['in_app_video', 'on_site', 'third_party_call']),
  provider: v.optional(videoProvider),
  location: optionalLongText,
  meetingLink: v.optional(
    v.pipe(v.string(), v.regex(/^https?:\/\/\S+$/iu, inBoth(['Enter a web address.', 'Weka anwani ya tovuti.']))),
  ),
  interviewerUserId: optionalLongText,
  /** The letter to the candidate, as it was previewed. Without it nothing is sent. */
  invitation: optionalLongText,
});

export const interviewStatus = v.picklist(['scheduled', 'completed', 'cancelled']);

export type InterviewInput = v.InferOutput<typeof interviewInput>;

export interface Interview extends InterviewInput {
  interviewId: string;
  status: v.InferOutput<typeof interviewStatus>;
  createdAt?: string;
}
