/*
 * Labels a project, by its name alone where the code is absent or empty.
 */
import type { Project } from './project.ts';

/** LND335 · Road works. */
export function projectName({ code, name }: Pick<Project, 'code' | 'name'>): string {
  return code ? `${code} · ${name}` : name;
}
