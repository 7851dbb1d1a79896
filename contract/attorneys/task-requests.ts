/*
 * Types what the firm keeps with a task: its client and case, a log of entries, and files.
 * `WorkFile` brings the link and the log together, while the bytes of a file are fetched
 * separately by `entryId`, since an entry carries only the file's name.
 */
import type { TaskStatus } from '../teamwork/task.ts';

/** Whose work a task of the firm is. */
export interface TaskLink {
  taskId: string;
  /**
   * Optional when read, although the request that sets a link requires both ids.
   */
  clientId?: string;
  matterId?: string;
}

export interface TaskEntry {
  entryId: string;
  /** `created`, `status`, `file` or `note`. */
  kind: string;
  /**
   * `kind` is a plain string, so the compiler does not tie it to the fields below. Check that
   * `text`, `status` or `file` is there before using it.
   */
  text?: string | undefined;
  status?: string | undefined;
  file?: { fileName?: string } | undefined;
  actorUserId?: string | undefined;
  actorName?: string | undefined;
  createdAt?: string | undefined;
}

export interface WorkFile {
  /**
   * Can be `null` as well as absent, so a test against `undefined` alone is not enough.
   */
  link?: TaskLink | null;
  entries?: TaskEntry[];
}

/** `fileData` is the bytes in Base64. */
export interface InlineFile {
  fileName: string;
  contentType: string;
  fileData: string;
}

/**
 * `kind` decides what else is required: a note needs its text, a status one of `TaskStatus`. An
 * entry of kind `created` or `file` cannot be sent this way; files have their own request.
 */
export type NewTaskEntry = { kind: 'note'; text: string } | { kind: 'status'; status: TaskStatus };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /attorneys/task-links': { query: { clientId?: string }; reply: { links?: TaskLink[] } };
    'PUT /attorneys/task-links/:taskId': { body: { clientId: string; matterId: string }; own: true };
    'GET /attorneys/tasks/:taskId/workfile': { reply: WorkFile };
    'POST /attorneys/tasks/:taskId/files': { body: InlineFile & { actorName?: string; note?: string } };
    'POST /attorneys/tasks/:taskId/entries': { body: NewTaskEntry; own: true };
    'GET /attorneys/task-entries/:entryId/file': { reply: Partial<InlineFile>; own: true };
    'DELETE /attorneys/task-entries/:entryId': {};
  }
}
