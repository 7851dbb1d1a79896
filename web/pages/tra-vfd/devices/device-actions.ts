import type { DeviceProfile } from '#contract/fiscal/device.ts';
import { lang } from '#core/language.ts';
import { api } from '#core/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { runRequest } from '#ui/run-request.ts';
import { toast } from '#ui/toast.tsx';
import { refusedAs } from '../fiscal-data.ts';
import { deviceProfiles, profilePath } from './device-data.ts';

export function registerDevice(profile: DeviceProfile) {
  toast(lang('Registering device with TRA...', 'Inasajili kifaa TRA...'), 'info');
  return runRequest({
    request: () => api.post(`${profilePath(profile)}/register`),
    success: lang('Device registered with TRA successfully', 'Kifaa kimesajiliwa TRA'),
    failure: refusedAs(lang('Registration failed: ', 'Usajili umeshindwa: ')),
    reload: deviceProfiles,
  });
}

export function submitZReport({ profileId }: DeviceProfile) {
  return runRequest<{ ackCode?: string | number; znumber?: string }>({
    confirm: lang('Submit daily Z-Report to TRA for today?', 'Uwasilishe Ripoti ya Z ya leo TRA?'),
    request() {
      toast(lang('Submitting Z-Report to TRA...', 'Inawasilisha Ripoti ya Z TRA...'), 'info');
      return api.post('/tra-vfd/zreport', { tenantId: tenantId(), profileId });
    },
    success: ({ ackCode = '—', znumber = '—' }) =>
      lang(
        `Z-Report submitted. ACK: ${ackCode} ZNUM: ${znumber}`,
        `Ripoti ya Z imewasilishwa. ACK: ${ackCode} ZNUM: ${znumber}`,
      ),
    failure: refusedAs(lang('Z-Report failed: ', 'Ripoti ya Z imeshindwa: '), lang('unknown', 'haijulikani')),
  });
}

export function deactivateProfile(profile: DeviceProfile) {
  return runRequest({
    confirm: lang(
      'Deactivate this VFD device profile? You can re-enable it later.',
      'Uzime kifaa hiki cha VFD? Unaweza kukiwasha tena baadaye.',
    ),
    request: () => api.delete(profilePath(profile)),
    success: lang('Profile deactivated', 'Kifaa kimezimwa'),
    failure: refusedAs(lang('Error: ', 'Hitilafu: '), lang('Failed to deactivate', 'Imeshindwa kuzima')),
    reload: deviceProfiles,
  });
}

export function enableProfile(profile: DeviceProfile) {
  return runRequest({
    request: () => api.put(profilePath(profile), { status: 'active' }),
    success: lang('Profile enabled', 'Kifaa kimewashwa'),
    reload: deviceProfiles,
  });
}
