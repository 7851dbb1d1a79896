/*
 * Shows the company's fiscal devices as a table, one row for each profile in `deviceProfiles`,
 * with a menu of actions that depends on the state of the profile. The page changes nothing
 * itself: a chosen action passes the row's profile on to the functions imported from the
 * neighbouring modules. Clicking a row opens the same detail view as the View action.
 */
import type { DeviceProfile } from '#contract/fiscal/device.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, codeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { ConnectButton } from '../page-buttons.tsx';
import { deactivateProfile, enableProfile, registerDevice, submitZReport } from './device-actions.ts';
import {
  deviceLook,
  deviceProfiles,
  environmentLabel,
  isDirect,
  providerName,
  providerOf,
  serialOf,
} from './device-data.ts';
import { viewProfile } from './profile-detail.tsx';
import { editProfile, openCredentialsModal } from './profile-editor.tsx';

/**
 * An entry that does not apply is `false` or undefined, and the order here is the order of the
 * menu. A direct profile that is enabled but not yet ready gets Register, View, Edit, Credentials
 * and Deactivate.
 */
function deviceActions(profile: DeviceProfile) {
  const isDisabled = profile.status === 'disabled';
  const isReady = profile.configuredForSubmission;
  // Register needs `isReady` to be false and Z-Report needs it to be true, so one profile is not
  // offered both. A disabled profile has to be enabled before Register can appear.
  const needsRegistering = isDirect(profile) && !isReady && !isDisabled;
  // A profile whose provider is not found gives undefined here, and so gets no Z-Report entry.
  const takesZReport = isReady && providerOf(profile)?.supportsZReport;
  return [
    isDisabled && { label: lang('Enable', 'Washa'), run: () => enableProfile(profile) },
    needsRegistering && { label: lang('Register', 'Sajili'), run: () => registerDevice(profile) },
    takesZReport && { label: lang('Z-Report', 'Ripoti ya Z'), run: () => submitZReport(profile) },
    { label: WORDS.view(), run: () => viewProfile(profile) },
    { label: WORDS.edit(), run: () => editProfile(profile) },
    { label: lang('Credentials', 'Vitambulisho'), run: () => openCredentialsModal(profile) },
    !isDisabled && { label: lang('Deactivate', 'Zima'), danger: true, run: () => deactivateProfile(profile) },
  ];
}

export function View() {
  return (
    <Screen
      id="tab-devices"
      title={lang('VFD Devices', 'Vifaa vya VFD')}
      description={lang('The devices that file your receipts with TRA.', 'Vifaa vinavyowasilisha risiti zako TRA.')}
      controls={<ConnectButton />}
    >
      <RecordList<DeviceProfile>
        source={deviceProfiles}
        rowKey={(profile) => profile.profileId}
        search={false}
        paged={false}
        columns={[
          textColumn(lang('Device', 'Kifaa'), (profile) => profile.displayName, {
            strong: true,
            detail: (profile) => profile.businessName,
          }),
          textColumn(lang('Vendor', 'Mtoa huduma'), providerName),
          codeColumn(lang('Serial', 'Namba ya kifaa'), serialOf),
          textColumn('TIN', (profile) => profile.tin, { nowrap: true }),
          textColumn(lang('Environment', 'Mazingira'), environmentLabel),
          badgeColumn(WORDS.status(), deviceLook),
        ]}
        onRowClick={viewProfile}
        rowActions={deviceActions}
        empty={lang(
          'No devices yet. Connect a VFD vendor to start filing receipts.',
          'Bado hakuna vifaa. Unganisha mtoa huduma wa VFD ili kuanza kuwasilisha risiti.',
        )}
      />
    </Screen>
  );
}
