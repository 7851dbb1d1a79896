import { type ManufacturingAction, subjectOf } from '#contract/manufacturing/action.ts';
import { memberDisplayName } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { actionList } from '#features/manufacturing-records/action-data.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { plantModes } from '../frame/plant-mode.ts';
import { usualTypeLabel } from './action-words.ts';

/** The latest records of every type, newest first. */
export const feed = actionList({ limit: 500 });

export const feedWithCancelled = actionList({ limit: 500, includeVoided: '1' });

export function typeLabel(type: string): string {
  return plantModes.value.map((mode) => mode.typeLabel?.(type)).find(Boolean) ?? usualTypeLabel(type);
}

/** Whom or what a record is about. The server words its summary in English, so elsewhere the type stands for it. */
export function recordTitle(action: Pick<ManufacturingAction, 'actionType' | 'details' | 'summary'>): string {
  const type = typeLabel(action.actionType);
  return subjectOf({ details: action.details }) || lang(action.summary || type, type);
}

/** Empty until the team has loaded, and for someone who has left it. */
export function actorName(userId: string | undefined): string {
  return memberDisplayName(teamMembers.data?.find((member) => member.userId === userId) ?? {});
}
