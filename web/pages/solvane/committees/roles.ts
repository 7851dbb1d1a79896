/*
 * Holds the English and Swahili wording for committee positions, committee kinds and admin roles,
 * keyed by their stored values.
 */
import { capitalise } from '#contract/wording.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const positions = vocabulary<string>({
  mwenyekiti: ['Chairperson', 'Mwenyekiti'],
  makamu_mwenyekiti: ['Vice chairperson', 'Makamu mwenyekiti'],
  katibu: ['Secretary', 'Katibu'],
  katibu_msaidizi: ['Assistant secretary', 'Katibu msaidizi'],
  mhazini: ['Treasurer', 'Mhazini'],
  mratibu: ['Coordinator', 'Mratibu'],
  mjumbe: ['Member', 'Mjumbe'],
});

export const committeeKinds = vocabulary({
  kamati: ['Working committee', 'Kamati ya kazi'],
  viongozi: ['Event leaders', 'Viongozi wa tukio'],
});

const adminRoles = vocabulary<string>({
  super_admin: ['Super admin', 'Msimamizi mkuu'],
  admin: ['Admin', 'Msimamizi'],
  treasurer: ['Treasurer', 'Mhazini'],
  mhazini: ['Treasurer', 'Mhazini'],
  viewer: ['Viewer', 'Anaona tu'],
});

/**
 * Case is ignored, so 'ADMIN' finds the admin label. A role outside the vocabulary is made
 * readable from its key: 'event_manager' is split at the underscore and each part capitalised.
 */
export function solvaneRoleLabel(role = ''): string {
  const key = role.toLowerCase();
  return !key || adminRoles.values.includes(key) ? adminRoles.label(key) : key.split('_').map(capitalise).join(' ');
}
