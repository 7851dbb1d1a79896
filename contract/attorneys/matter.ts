import { roundMoney, sumBy } from '#contract/money.ts';

export interface Milestone {
  /** Absent on a step that has not been saved yet. */
  milestoneId?: string | undefined;
  title: string;
  status: 'pending' | 'in_progress' | 'done';
  dueDate?: string | undefined;
  completedAt?: string | undefined;
}

/** A case. Lists leave out what follows `openedAt`. */
export interface Matter {
  matterId: string;
  matterNo?: string;
  title: string;
  clientId?: string | undefined;
  serviceTypeId?: string | undefined;
  /** A standard status, or the key of one of the firm's own. */
  status: string;
  openedAt?: string;
  crmContactId?: string | undefined;
  branchId?: string;
  conflictCheckId?: string | undefined;
  milestones?: Milestone[];
}

export interface MatterPartyLink {
  partyId: string;
  matterId: string;
  role: string;
  /** The party's, in an open case. */
  name?: string | undefined;
}

export const STD_MATTER_STATUSES = [
  { key: 'intake', closes: false },
  { key: 'conflict_review', closes: false },
  { key: 'open', closes: false },
  { key: 'on_hold', closes: false },
  { key: 'closed', closes: true },
  { key: 'dismissed', closes: true },
  { key: 'struck_out', closes: true },
  { key: 'withdrawn', closes: true },
  { key: 'archived', closes: true },
] as const;

/** The kinds that every law firm has, as it lists a proceeding and as its client reads it. */
export const PROCEEDING_WORDS = {
  mention: ['Mention', 'Kutajwa'],
  hearing: ['Hearing', 'Usikilizwaji'],
  ruling: ['Ruling', 'Uamuzi'],
  judgement: ['Judgement', 'Hukumu'],
  mediation: ['Mediation', 'Usuluhishi'],
  adjournment: ['Adjournment', 'Kuahirishwa'],
} as const;

export const STAFF_ROLE_WORDS = {
  lead: ['Lead', 'Wakili kiongozi'],
  advocate: ['Advocate', 'Wakili'],
  paralegal: ['Paralegal', 'Msaidizi wa sheria'],
  clerk: ['Clerk', 'Karani'],
} as const;

export const FEE_MODEL_WORDS = {
  hourly: ['Hourly', 'Kwa saa'],
  fixed: ['Fixed', 'Ada maalum'],
  retainer: ['Retainer', 'Ada ya kudumu'],
  contingency: ['Contingency', 'Kwa matokeo'],
} as const;

export const STD_PROCEEDING_KINDS = ['mention', 'hearing', 'ruling', 'judgement', 'mediation', 'adjournment'] as const;

export const CASE_STATUS_WORDS = {
  intake: ['Intake', 'Mapokezi'],
  conflict_review: ['Conflict review', 'Ukaguzi wa mgongano'],
  open: ['Open', 'Linaendelea'],
  on_hold: ['On hold', 'Limesimamishwa kwa muda'],
  closed: ['Closed', 'Limefungwa'],
  dismissed: ['Dismissed', 'Limetupiliwa mbali'],
  struck_out: ['Struck out', 'Limefutwa mahakamani'],
  withdrawn: ['Withdrawn', 'Limeondolewa'],
  archived: ['Archived', 'Limehifadhiwa'],
} as const;

/** What every law firm calls the people of a case. */
export const PARTY_ROLE_WORDS = {
  client: ['Client', 'Mteja'],
  plaintiff: ['Plaintiff', 'Mdai'],
  defendant: ['Defendant', 'Mdaiwa'],
  applicant: ['Applicant', 'Mwombaji'],
  respondent: ['Respondent', 'Mjibu maombi'],
  appellant: ['Appellant', 'Mrufani'],
  petitioner: ['Petitioner', 'Mleta maombi'],
  complainant: ['Complainant', 'Mlalamikaji'],
  accused: ['Accused', 'Mshtakiwa'],
  claimant: ['Claimant', 'Mleta madai'],
  interested_party: ['Interested party', 'Mhusika mwenye maslahi'],
  opposing: ['Opposing', 'Upande pinzani'],
  co_counsel: ['Co-counsel', 'Wakili mwenza'],
  institution: ['Institution', 'Taasisi'],
  witness: ['Witness', 'Shahidi'],
  other: ['Other', 'Mwingine'],
} as const;

export function isOpenCase({ status }: Pick<Matter, 'status'>): boolean {
  return status === 'open' || status === 'intake';
}

/** The steps for the editor's lines. A line keeps the stored step of its title, and no step serves two lines. */
export function stepsFromLines(text: string, stored: readonly Milestone[]): Milestone[] {
  const unused = [...stored];
  const titles = text.split('\n').map((line) => line.trim());
  return titles.filter(Boolean).map((title) => {
    const index = unused.findIndex((step) => step.title === title);
    const [kept] = index < 0 ? [] : unused.splice(index, 1);
    return kept ?? { title, status: 'pending' };
  });
}

/** Shillings, until somebody names another rate. */
export const USUAL_HOURLY_RATE = 150_000;

/** What a case holds of its client's money. Everything but a deposit takes from it. */
export function trustBalance(intents: readonly { kind: string; status: string; amountTzs: number }[]): number {
  const posted = intents.filter(({ status }) => status === 'posted');
  return roundMoney(sumBy(posted, ({ kind, amountTzs }) => (kind === 'deposit' ? amountTzs : -amountTzs)));
}
