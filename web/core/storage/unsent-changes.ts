import { type Changes, combined } from '#contract/joining.ts';
import { actingUserId } from '../session/session-store.ts';
import { randomUuid } from '../uuid.ts';
import { tenantJson } from './tenant-storage.ts';

/** Before the names of the document, of the person and of the company. */
export const CHANGES_PREFIX = 'vexla-blob-changes:';

/** Before the names of the document and of the company. */
export const OLDER_MARK_PREFIX = 'vexla-blob-dirty:';

/** Of those that had no reply, the latest may have arrived. */
const MOST_PUSHES = 20;

/** Changes in the order in which they were made, with the pushes that carried them and all before them. */
interface Batch {
  changes: Changes;
  pushes: string[];
}

interface Log {
  batches: Batch[];
  /** When the server last confirmed a push. What was read from it before may lack what the push brought. */
  confirmedAt: number;
}

/**
 * What this device has changed in one of the company's documents since it last agreed with the server. All tabs share
 * it, and it outlives them. What one person has changed waits for that person.
 */
export function unsentChanges(key: string) {
  const stored = () => tenantJson<Log>(`${CHANGES_PREFIX}${key}:${actingUserId()}:`);
  // With no room left on the device, it lasts as long as the page.
  let unstored: Log | undefined;

  const read = (): Log => unstored ?? stored().read() ?? { batches: [], confirmedAt: 0 };
  function write(log: Log) {
    unstored = stored().write(log) ? undefined : log;
  }

  /** The server's copy holds these pushes. */
  function forget(pushes: readonly unknown[], confirmedAt?: number) {
    const log = read();
    const last = log.batches.findLastIndex((batch) => batch.pushes.some((push) => pushes.includes(push)));
    if (last === -1) return;
    write({ batches: log.batches.slice(last + 1), confirmedAt: confirmedAt ?? log.confirmedAt });
  }

  return {
    forget,
    confirm: (push: string) => forget([push], Date.now()),
    confirmedAt: () => read().confirmedAt,
    all: () => read().batches.reduce<Changes>((all, { changes }) => combined(all, changes), {}),
    add(changes: Changes) {
      if (Object.keys(changes).length === 0) return;
      const { batches, confirmedAt } = read();
      const open = batches.at(-1)?.pushes.length === 0 ? batches.pop() : undefined;
      write({ batches: [...batches, { changes: combined(open?.changes ?? {}, changes), pushes: [] }], confirmedAt });
    },
    /** Answers the name of a push that carries all of them. */
    startPush(): string {
      const push = randomUuid();
      const { batches, confirmedAt } = read();
      const last = batches.pop() ?? { changes: {}, pushes: [] };
      const pushes = [...last.pushes, push].slice(-MOST_PUSHES);
      write({ batches: [...batches, { ...last, pushes }], confirmedAt });
      return push;
    },
  };
}
