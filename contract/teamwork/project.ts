import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, optionalDay, optionalLongText, optionalText, requiredText, trimmedText } from '../field-shapes.ts';
import type { ListedTask } from './task.ts';

export const textUpTo = (length: number) => v.optional(v.pipe(trimmedText, v.maxLength(length)));
export const longName = (message: string) => v.pipe(requiredText(message), v.maxLength(300));
export const percentage = v.pipe(v.number(), v.minValue(0), v.maxValue(100));

const projectStatus = v.picklist(['planned', 'active', 'on_hold', 'completed', 'cancelled']);

/** A figure that is absent is not set, which is not the same as zero. */
export const projectInput = v.object({
  name: longName(inBoth(['A project needs a name.', 'Mradi unahitaji jina.'])),
  code: textUpTo(80),
  clientName: textUpTo(300),
  status: v.optional(projectStatus, 'active'),
  startDate: optionalDay,
  endDate: optionalDay,
  description: optionalLongText,
  retentionPercent: v.optional(percentage),
  whtPercent: v.optional(percentage),
  contractValue: v.optional(amount),
  costBudget: v.optional(amount),
  /** The accounting customer whom certified claims are invoiced to. */
  customerId: optionalText,
  /** Only on creation. */
  templateId: optionalText,
});
export type ProjectInput = v.InferOutput<typeof projectInput>;

export interface Project extends ProjectInput {
  projectId: string;
}

export interface ProjectStage {
  label: string;
  /** `done`, `active`, or anything else for a stage still ahead. */
  state: string;
  at?: string | undefined;
}

/** The money is absent where it is not known, and for a member who may not see it. */
export interface ProjectFigures {
  percentComplete?: number | undefined;
  openTaskCount: number;
  openSnagCount: number;
  approvedVariations?: number;
  revisedContract?: number | undefined;
  budget?: number | undefined;
  certifiedTotal?: number;
  actualCost?: number;
  committedCost?: number;
  profit?: number | undefined;
}

export interface ProjectEvent {
  at: string;
  kind: 'created' | 'task' | 'claim' | 'variation' | 'diary' | 'snag';
  text: string;
}

export interface OutlinedTask extends ListedTask {
  wbsCode: string;
  depth: number;
}

export interface HandoverCheck {
  ready: boolean;
  openSnagCount: number;
  openTaskCount: number;
  uncertifiedClaimCount: number;
  blockers: { kind: string; description: string }[];
}

/** Stands for "no project" when cost entries are listed. */
export const UNTAGGED = '__untagged__';

export interface CostEntry {
  journalEntryId: string;
  journalEntryNumber: string;
  postedAt: string;
  narration: string;
  accountCode: string;
  accountName: string;
  amount: number;
  projectId: string | null;
  lineCount: number;
}

export const templateInput = v.object({
  name: longName(inBoth(['A template needs a name.', 'Kiolezo kinahitaji jina.'])),
  description: optionalLongText,
  fromProjectId: v.string(),
});
