import { mirrored } from '../tasks/device-copy.ts';

export interface CustomField {
  id: string;
  label: string;
  /** `text`, `number`, `date`, `checkbox`, `rating` or `dropdown`. Any other is shown as text. */
  type: string;
  options?: string[];
}

export type CellValue = string | number | boolean | null;

export interface Dependency {
  blocks: string[];
  blocked: string[];
}

export type Dependencies = Partial<Record<string, Dependency>>;

export const customFields = mirrored<CustomField[]>('customfields', []);

/** By task id, then by column id. Values stay when their column is removed. */
export const taskFields = mirrored<Partial<Record<string, Record<string, CellValue>>>>('taskfields', {});

export const dependencies = mirrored<Dependencies>('deps', {});

export const linksOf = (all: Dependencies | undefined, taskId: string): Dependency =>
  all?.[taskId] ?? { blocks: [], blocked: [] };

/** Every link is kept on both of its tasks. */
export function withLink(all: Dependencies, blocker: string, waiting: string): Dependencies {
  const [first, second] = [linksOf(all, blocker), linksOf(all, waiting)];
  return {
    ...all,
    [blocker]: { ...first, blocks: [...new Set([...first.blocks, waiting])] },
    [waiting]: { ...second, blocked: [...new Set([...second.blocked, blocker])] },
  };
}

export function withoutLink(all: Dependencies, taskId: string, otherId: string): Dependencies {
  function dropping(from: string, dropped: string): Dependency {
    const { blocks, blocked } = linksOf(all, from);
    return { blocks: blocks.filter((id) => id !== dropped), blocked: blocked.filter((id) => id !== dropped) };
  }
  return { ...all, [taskId]: dropping(taskId, otherId), [otherId]: dropping(otherId, taskId) };
}
