// What the chat and the page around it know of each other. This file is small, so a page may import it up front.
import { signal } from '@preact/signals';

export interface ChatTask {
  taskId?: string | undefined;
  id?: string | undefined;
  title: string;
  status?: string | undefined;
  priority?: string | undefined;
  assignee?: string | undefined;
  due?: string | undefined;
}

/** The page's tasks. Without them the chat still draws task cards and completes tasks. */
export interface TeamworkTasks {
  getTask(taskId: string): ChatTask | null;
  listTasks(): ChatTask[];
  openTask(taskId?: string): unknown;
  refresh(): unknown;
}

export const TW = signal<TeamworkTasks>();

/** Unread messages outside the conversation on screen. */
export const unreadTotal = signal(0);

export interface TaskAssignment {
  fromUserId?: string | undefined;
  /** `u-` and the assignee's employee id or user id. */
  toUserId: string;
  toUserName?: string | undefined;
  text?: string | undefined;
  task: { id: string; title?: string; status?: string; due?: string; priority?: string };
}
