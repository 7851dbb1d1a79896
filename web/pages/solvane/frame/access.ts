/*
 * Decides who counts as an owner of the account and opens the assistant for them. The check reads
 * the signed-in member, the selected event and its admins from shared state, so its answer can
 * change as these load. For that reason `openAiSolvane` loads the admins before it asks.
 */
import { lang } from '#core/language.ts';
import { isSolvaneProductTenant } from '#core/session/landing/access.ts';
import { actor } from '#core/session/session-store.ts';
import { assistantSlot } from '#shell/slots.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { eventAdmins, selectedEventId, workspace } from '../event-data.ts';

const OWNER_ROLES = new Set([
  'company_admin',
  'owner',
  'super_admin',
  'tenant_admin',
  'admin',
  'director',
  'support_admin',
  'tenant_owner',
]);
const EVENT_ADMIN_ROLES = new Set(['super_admin', 'admin']);

/**
 * Makes spellings comparable: `Tenant-Admin` becomes `tenant_admin`. A missing role matches
 * neither set.
 */
const roleWord = (role = '') => role.toLowerCase().replaceAll('-', '_');

/** Who may configure the company's senders, and use the assistant here. */
export function isAccountOwner(): boolean {
  const member = actor.value;
  if (!member) return false;
  const roles = [...(member.roles ?? []), member.primaryRole || member.role];
  if (roles.some((role) => OWNER_ROLES.has(roleWord(role))) || isSolvaneProductTenant()) return true;
  // From here on the right rests on one event, held by its creator or its admins, so without a
  // selection the answer is no.
  if (!selectedEventId.value) return false;
  return (
    workspace.data?.event.createdByUserId === member.userId ||
    (eventAdmins.data ?? []).some(
      ({ userId, role }) => userId === member.userId && EVENT_ADMIN_ROLES.has(roleWord(role)),
    )
  );
}

export async function openAiSolvane(): Promise<void> {
  if (selectedEventId.peek()) await eventAdmins.load();
  const loadAssistant = assistantSlot.peek();
  if (!isAccountOwner()) {
    toast(lang('AI Solvane is available to admins only.', 'AI Solvane inapatikana kwa wasimamizi pekee.'), 'info');
  } else if (loadAssistant) (await loadAssistant()).open();
  else toast(lang('AI Solvane is loading… try again.', 'AI Solvane inapakia… jaribu tena.'), 'info');
}
