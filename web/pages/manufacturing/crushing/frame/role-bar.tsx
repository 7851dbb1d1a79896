/*
 * Lets an administrator look at the crushing mode as another role and return. viewAs sets the
 * shared role state, Tools offers the button that starts it, and Banner shows the role in force
 * with a way back. Banner also stands in as the place where a failed settings load is reported.
 */
import { accessOf } from '#contract/manufacturing/shared-mode/mode-access.ts';
import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import { LoadFailure } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { RoleButton, ViewAsBanner } from '../../shared-mode/view-as.tsx';
import { ROLE_SWITCH } from './names.ts';
import { roles, settingsStore } from './quarry.ts';

/**
 * An empty role means the user's own view again, which is what the banner's leave button passes.
 * Access is worked out for the role about to be taken, since the one in force has not changed yet.
 */
export function viewAs(role: string): void {
  // First, since the address may name a section that the role lacks, and with it the mode.
  if (!accessOf(roles.rules, role, roles.customRoles()).opens(activeSection.value)) showSection('overview');
  roles.viewAs.value = role;
  toast(
    role
      ? lang('Viewing as ', 'Unaangalia kama ') +
          roles.labelOf(role) +
          lang('. Use "Return to admin" to switch back.', '. Tumia "Rudi kwa admin" kurudi.')
      : lang('Back to your full admin view.', 'Umerudi kwenye mwonekano kamili.'),
  );
}

export const Tools = () => <RoleButton roles={roles} flow={ROLE_SWITCH} />;

export function Banner() {
  const state = settingsStore.resource.state.value;
  // Returns before the view-as banner, so while the settings are in a failed state the error and
  // its retry take that place.
  if (state.status === 'failed') {
    const title = lang('Could not load the crushing settings.', 'Imeshindwa kupakia mipangilio ya kusaga.');
    return <LoadFailure failure={state.failure} title={title} onRetry={() => settingsStore.resource.reload()} />;
  }
  return (
    <ViewAsBanner
      roles={roles}
      describe={(role) => (
        <>
          {lang('Viewing as: ', 'Unaangalia kama: ')}
          <strong>{role}</strong>
        </>
      )}
      leaveLabel={lang('Return to admin', 'Rudi kwa admin')}
      leave={() => viewAs('')}
    />
  );
}
