/*
 * Describes the preparations of one event as types only; nothing here runs. `Plan` gathers the
 * separate lists with a single timetable, and takes its meetings from the neighbouring module.
 * Activities, bundles and card batches share their optional contact fields through `Contact`.
 */
import type { Meeting, MeetingSeries } from './meeting.ts';

export interface LogEntry {
  id: string;
  at: string;
  action: string;
  text: string;
  byName?: string;
}

export interface Contact {
  contactName?: string;
  contactPhone?: string;
}

export interface Activity extends Contact {
  id: string;
  category?: string;
  title: string;
  status: 'todo' | 'in_progress' | 'booked' | 'done' | 'cancelled';
  isDefault?: boolean;
  agreedCostTzs?: number;
  budgetTzs?: number;
  spentTzs?: number;
  /** Older names of the contact, which are only read. */
  vendorName?: string;
  vendorPhone?: string;
  /**
   * Absent for an activity outside any bundle. The type doesn't check that a bundle with this id
   * exists.
   */
  bundleId?: string;
  notes?: string;
  /** Newest first. */
  logs?: LogEntry[];
  updatedAt?: string;
}

export interface CustomCategory {
  /**
   * Each name is optional, so a reader must cope with a category that has none.
   */
  id: string;
  nameSw?: string;
  nameEn?: string;
  name?: string;
  sortOrder?: number;
}

export interface Bundle extends Contact {
  id: string;
  title: string;
  agreedCostTzs: number;
  notes?: string;
}

export interface CardBatch extends Contact {
  id: string;
  title?: string;
  type: string;
  quantity?: number;
  printedCount?: number;
  distributedCount?: number;
  status: 'planned' | 'printing' | 'ready' | 'distributing' | 'done';
  agreedCostTzs?: number;
  printCostTzs?: number;
  distributeCostTzs?: number;
}

/**
 * The template yields six keys, from `churchTime` to `sendOffLocation`, and `notes` makes seven.
 */
export type Timetable = Partial<
  Record<`${'church' | 'reception' | 'sendOff'}${'Time' | 'Location'}` | 'notes', string>
>;

/** An event's preparations, kept whole in its settings. */
export interface Plan {
  items: Activity[];
  categories: CustomCategory[];
  bundles: Bundle[];
  cards: CardBatch[];
  meetings: Meeting[];
  meetingSeries: MeetingSeries[];
  schedule: Timetable;
  updatedAt?: string;
}
