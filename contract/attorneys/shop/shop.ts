import type { StatusMoves } from '#contract/status-actions.ts';

export interface InterviewField {
  key: string;
  label?: string | undefined;
  /** `textarea`, or the type of an input. */
  type?: string | undefined;
  required?: boolean | undefined;
  placeholder?: string | undefined;
}

export type Answers = Record<string, string>;

/** A document that the firm sells. Its body holds placeholders as `{{key}}`. */
export interface DocTemplate {
  templateId: string;
  title: string;
  slug?: string | undefined;
  description?: string | undefined;
  jurisdiction?: string;
  priceTzs?: number;
  interviewSchema?: { fields: InterviewField[] };
  bodyTemplate?: string | undefined;
  promptPack?: unknown;
  sortOrder?: number | undefined;
  active?: boolean;
  /** Production: these are our own. */
  samples?: { name: string }[];
}

export interface PreviewBlock {
  kind?: 'h' | 'parties' | 'sig' | 'p';
  text: string;
}

/** What a buyer is told of their request. */
export interface PublicJob {
  jobId: string;
  status?: string;
  unlocked?: boolean;
  /** Production: what the buyer ordered at, which the catalogue may have changed since. */
  priceTzs?: number;
  preview?: {
    heading?: string;
    blurDoc?: { title?: string; meta?: string; blocks?: PreviewBlock[] };
    blurLines?: string[];
  };
}

/** One request for a document. */
export interface DocJob {
  jobId: string;
  templateId: string;
  templateName?: string;
  mode: 'firm_review' | 'diy_download';
  status: string;
  submitterName: string;
  submitterEmail?: string | undefined;
  submitterPhone?: string | undefined;
  clientName?: string;
  answers?: Answers;
  disclaimerAck?: boolean;
  createdAt?: string;
  /** Production: these are our own. */
  priceTzs?: number;
  draftText?: string;
  paidAt?: string | undefined;
}

export const isOpenJob = ({ status }: DocJob) => !['sealed', 'delivered', 'cancelled'].includes(status);

export const jobMoves = {
  /** Whoever pays after the review has begun leaves the request at its step. */
  pay: {
    from: ['awaiting_payment', 'submitted', 'in_review', 'sealed', 'delivered'],
    to: 'paid',
    when: (job) => (job.priceTzs ?? 0) > 0 && !job.paidAt,
  },
  review: { from: ['draft', 'submitted', 'paid'], to: 'in_review' },
  seal: { from: ['in_review'], to: 'sealed' },
  deliver: { from: ['sealed'], to: 'delivered' },
  cancel: {
    from: ['draft', 'submitted', 'awaiting_payment', 'in_review'],
    to: 'cancelled',
    when: (job) => !job.paidAt,
  },
} satisfies StatusMoves<DocJob>;
export type JobMove = keyof typeof jobMoves;

export function missingAnswers(
  { interviewSchema }: Pick<DocTemplate, 'interviewSchema'>,
  answers: Answers,
): InterviewField[] {
  return (interviewSchema?.fields ?? []).filter(({ key, required }) => required && !answers[key]?.trim());
}

const MOBILE_NUMBERS: Partial<Record<string, [code: string, shape: RegExp]>> = {
  KE: ['254', /^254[17]\d{8}$/u],
  RW: ['250', /^2507\d{8}$/u],
};

/** A mobile number of the country as twelve digits; empty when it is none. */
export function normalizePhoneDigits(typed: string, jurisdiction = 'TZ'): string {
  const [code, shape] = MOBILE_NUMBERS[jurisdiction.toUpperCase()] ?? ['255', /^255[67]\d{8}$/u];
  const digits = typed.replaceAll(/\D/gu, '').replace(/^00/u, '');
  const hasPrefix = digits.startsWith(code) || digits.startsWith('0') || digits.length === 9;
  const number = code + digits.slice(digits.startsWith(code) ? code.length : 0).replace(/^0/u, '');
  return hasPrefix && shape.test(number) ? number : '';
}

/** Whether it can be a mobile number of a country where customers pay by phone. */
export const isMobileNumber = (typed: string) =>
  ['TZ', 'KE', 'RW'].some((country) => normalizePhoneDigits(typed, country) !== '');
