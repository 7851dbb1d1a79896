/*
 * Lets an admin look at the coffee pages as another role and shows a banner while that lasts. The
 * chosen role lives in roles.viewAs, which viewAs sets and where an empty string means the admin's
 * own view. The banner gives way to a load failure when the settings could not be fetched.
 */
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { LoadFailure } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { RoleButton, ViewAsBanner } from '../../shared-mode/view-as.tsx';
import { roles, settingsStore } from './works.ts';

/**
 * Ends in a space because the role's name is put straight after it.
 */
const viewingAs = () => lang('Viewing as ', 'Unaona kama ');

export function viewAs(role: string): void {
  // First, since the address may name a section that the role lacks, and with it the mode.
  showSection('overview');
  roles.viewAs.value = role;
  toast(role ? viewingAs() + roles.labelOf(role) : lang('Back to your admin view', 'Umerudi kwa admin'));
}

export const Tools = () => <RoleButton roles={roles} flow="coffee-role-switch" />;

export function Banner() {
  // Reading the signal's value here makes the banner draw again when the settings load or fail.
  const state = settingsStore.resource.state.value;
  if (state.status === 'failed') {
    const title = lang('Could not load the coffee settings.', 'Imeshindwa kupakia mipangilio ya kahawa.');
    return <LoadFailure failure={state.failure} title={title} onRetry={() => settingsStore.resource.reload()} />;
  }
  return (
    <ViewAsBanner
      roles={roles}
      describe={(role) => (
        <>
          {viewingAs()}
          <strong>{role}</strong> {lang('· testing, you keep admin rights', '· kujaribu, bado una haki za admin')}
        </>
      )}
      leaveLabel={lang('Return to my admin view', 'Rudi kwa admin')}
      leave={() => viewAs('')}
    />
  );
}
