/*
 * Fetches one profile anew and shows it as a list of facts, with buttons that lead on to editing
 * or deactivating it. The dialog does not run those steps itself: it closes with the chosen
 * function as its result, and `viewProfile` then calls that function with the fetched profile.
 */
import type { DeviceProfile } from '#contract/fiscal/device.ts';
import { memberDisplayName } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { isNetworkFailure } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { deactivateProfile } from './device-actions.ts';
import { deviceLook, environmentLabel, profileParams, serialOf } from './device-data.ts';
import { editProfile } from './profile-editor.tsx';

/**
 * `deactivateProfile` and `editProfile` both fit this shape, so the dialog can hand back either
 * one and the caller need not know which button was pressed.
 */
type NextStep = (profile: DeviceProfile) => Promise<unknown>;

/**
 * Tries the member's name first and falls back to the raw user id, which covers a team list
 * without that user and a member with an empty display name. While the team list is loading it
 * gives the loading word, so that the id does not flash up first.
 */
function creatorName({ createdByUserId }: DeviceProfile): string | undefined {
  if (!createdByUserId) return undefined;
  if (teamMembers.state.value.status === 'loading') return WORDS.loading();
  const member = teamMembers.data?.find(({ userId }) => userId === createdByUserId);
  return (member && memberDisplayName(member)) || createdByUserId;
}

function ProfileDetail({ profile, close }: { profile: DeviceProfile; close: (next: NextStep) => void }) {
  return (
    <Dialog
      title={lang('VFD Device Profile', 'Wasifu wa Kifaa cha VFD')}
      footer={
        <>
          <CancelButton>{WORDS.close()}</CancelButton>
          {profile.status !== 'disabled' && (
            <Button onClick={() => close(deactivateProfile)}>{lang('Deactivate', 'Zima')}</Button>
          )}
          <Button variant="primary" onClick={() => close(editProfile)}>
            {WORDS.edit()}
          </Button>
        </>
      }
    >
      <Facts
        facts={[
          { label: lang('Display Name', 'Jina la Kuonyesha'), value: profile.displayName },
          { label: lang('Business', 'Biashara'), value: profile.businessName },
          { label: 'TIN', value: profile.tin },
          { label: lang('EFD Serial', 'Namba ya EFD'), value: serialOf(profile) },
          { label: lang('Cert Key', 'Ufunguo wa Cheti'), value: profile.certKey },
          { label: lang('Environment', 'Mazingira'), value: environmentLabel(profile) },
          { label: WORDS.status(), value: deviceLook(profile).label },
          { label: lang('Mobile', 'Simu'), value: profile.mobileNumber },
          { label: 'VRN', value: profile.vrn },
          { label: lang('Created By', 'Kimeundwa na'), value: creatorName(profile) },
          { label: lang('Last Updated', 'Mara ya Mwisho'), value: formatDateTime(profile.updatedAt) },
        ]}
      />
    </Dialog>
  );
}

/**
 * The listed row only supplies the request's parameters. What is shown, and what the next step
 * receives, is the profile just read, so an outdated row does not end up in the editor.
 */
export async function viewProfile(listed: DeviceProfile): Promise<void> {
  const read = await forDialog(
    companyData.call('GET /tra-vfd/profiles/:profileId', { params: profileParams(listed), bare: true }),
  );
  // With no result there is nothing to report, so this ends without a message. A reply that failed
  // goes on to the toast below.
  if (!read) return;
  if (!read.ok) {
    const reason = isNetworkFailure(read)
      ? lang('Network error', 'Hitilafu ya mtandao')
      : lang('Could not load profile', 'Imeshindwa kupakia wasifu');
    return toast(reason, 'error');
  }
  const next = await openDialog<NextStep>((close) => <ProfileDetail profile={read.data} close={close} />);
  // `next` is undefined when the dialog was closed without choosing a step, and then nothing runs.
  // Otherwise the promise settles only after the chosen step has ended.
  await next?.(read.data);
}
