/** A job is for committees or for guests, never both. Ids and keys are joined by commas. */
export interface JobAudience {
  audience: string;
  /** `*` stands for every committee. */
  committeeId?: string;
  /** `leaders` or `members`; everyone when absent. */
  committeeRole?: string;
  guestGroup?: string;
  addedWindow?: string;
  /** With the audience `guest`, which is this one person. */
  guestId?: string;
}

export const SMS_AUDIENCES = [
  'all',
  'paid',
  'partial',
  'unpaid',
  'no_pledge',
  'committee',
  'card_holders',
  'card_double',
  'card_single',
  'familia_owing',
] as const;

export interface NewSmsJob extends JobAudience {
  bodySw: string;
  bodyEn: string;
  locale: 'en' | 'sw';
  sendNow: boolean;
  /** When a job that is not sent now goes out. */
  scheduledAt?: string;
}

export interface SmsJob {
  id: string;
  /** Anything but `failed` counts as completed. */
  status?: string;
  recipientCount?: number;
  sentCount?: number;
  failedCount?: number;
  errorMessage?: string;
}

/** The `errorMessage` of a job that reached nobody because the company has no SMS provider. */
export const SIMULATED_JOB = 'sms_simulated_not_delivered';

/** What the server fills in for each recipient, written in braces. The labels are in English and in Swahili. */
export const SMS_VARS = {
  jina: ['Name', 'Jina'],
  tukio: ['Event', 'Tukio'],
  tarehe: ['Date', 'Tarehe'],
  mahali: ['Venue', 'Mahali'],
  ahadi: ['Pledge', 'Ahadi'],
  salio: ['Balance', 'Salio'],
  kima: ['Minimum', 'Kima'],
  simu: ['Phone', 'Simu'],
} as const;
