/*
 * Sets the shape of site resources, diary entries and snags as valibot schemas, and derives each
 * input type from its schema. The stored records extend those input types with their ids, so a
 * field added to a schema appears in the stored record's type as well. The schemas are only
 * defined here; a caller has to parse with them before any limit holds.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, documentDay, optionalDay, optionalLongText, optionalText, requiredLongText } from '../field-shapes.ts';
import { longName, textUpTo } from './project.ts';

export const resourceInput = v.object({
  name: longName(inBoth(['A resource needs a name.', 'Rasilimali inahitaji jina.'])),
  kind: v.picklist(['person', 'plant', 'vehicle', 'subcontractor', 'other']),
  status: v.picklist(['active', 'inactive']),
  employeeId: optionalText,
  vehicleId: optionalText,
  /** Shillings an hour. */
  costRate: v.optional(amount),
  capacityHoursPerDay: v.optional(amount),
});
export type ResourceInput = v.InferOutput<typeof resourceInput>;

export interface SiteResource extends ResourceInput {
  resourceId: string;
}

export const diaryInput = v.object({
  entryDate: documentDay,
  weather: textUpTo(200),
  crewCount: v.optional(amount),
  delayHours: v.optional(amount),
  plant: optionalLongText,
  narrative: optionalLongText,
  delays: optionalLongText,
  /** Pictures to add, as data addresses. A stored entry lists the addresses of all of its pictures. */
  photos: v.optional(v.pipe(v.array(v.string()), v.maxLength(10))),
});
export type DiaryInput = v.InferOutput<typeof diaryInput>;

/**
 * The limit of 10 photos belongs to the schema alone. This type inherits a plain `string[]`, so a
 * stored entry may list more.
 */
export interface DiaryEntry extends DiaryInput {
  diaryId: string;
  projectId: string;
}

export const snagInput = v.object({
  description: requiredLongText,
  severity: v.picklist(['low', 'medium', 'high', 'critical']),
  location: textUpTo(400),
  assignedToName: textUpTo(300),
  dueDate: optionalDay,
});
export type SnagInput = v.InferOutput<typeof snagInput>;

export interface Snag extends SnagInput {
  snagId: string;
  projectId: string;
  reference?: string;
  status: string;
}

/**
 * `status` is a plain string, so a value that is not known here counts as open: `in_review` gives
 * true.
 */
export const isOpenSnag = ({ status }: Pick<Snag, 'status'>) => status !== 'closed' && status !== 'rejected';
