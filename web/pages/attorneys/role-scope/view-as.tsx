/*
 * Switches the page between the member's own view and that of another role, and shows a banner
 * while another role is in use. Both the toast and the banner take their wording from roleView, so
 * viewedRole must be set before the toast is composed.
 */
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { ViewAsNotice } from '#features/role-scope/view-as.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { roleView, viewedRole } from '../access.ts';

function viewingAs(): string {
  const { custom, preset, role } = roleView.value;
  // A custom role has one label for both languages; a role that is neither preset nor custom shows
  // its key.
  const { label = custom?.label ?? role ?? '', swahiliLabel = label } = preset ? firmRoles.roles[preset] : {};
  return lang(`Viewing as ${label}`, `Unaangalia kama ${swahiliLabel}`);
}

/** An empty role is the member's own view. */
export function viewAs(role: string): void {
  viewedRole.value = role;
  showSection('dashboard');
  toast(role ? viewingAs() : lang('Back to your admin view', 'Umerudi kwenye mwonekano wako wa msimamizi'));
}

export function ViewAsBanner() {
  if (!viewedRole.value) return null;
  return (
    <ViewAsNotice leaveLabel={lang('Return to my admin view', 'Rudi kwenye mwonekano wangu')} leave={() => viewAs('')}>
      {viewingAs()} {lang('· testing, you keep admin rights', '· jaribio, unabaki na haki za msimamizi')}
    </ViewAsNotice>
  );
}
