/*
 * Holds the actions a user can take on a device profile: register it, submit its Z-Report,
 * deactivate it and enable it. Each hands `runRequest` a request together with its messages, and
 * the two that file a report or switch a device off also ask for confirmation.
 */
import type { DeviceProfile } from '#contract/fiscal/device.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { refusedAs } from '../fiscal-data.ts';
import { profileParams } from './device-data.ts';

export function registerDevice(profile: DeviceProfile) {
  // Registration asks no question first, so the progress toast can appear at once.
  toast(lang('Registering device with TRA...', 'Inasajili kifaa TRA...'), 'info');
  return runRequest({
    request: () =>
      companyData.call('POST /tra-vfd/profiles/:profileId/register', { params: profileParams(profile), bare: true }),
    success: lang('Device registered with TRA successfully', 'Kifaa kimesajiliwa TRA'),
    failure: refusedAs(lang('Registration failed: ', 'Imeshindwa kusajili: ')),
  });
}

export function submitZReport({ profileId }: DeviceProfile) {
  return runRequest({
    confirm: lang('Submit daily Z-Report to TRA for today?', 'Wasilisha Ripoti ya Z ya leo TRA?'),
    // The toast sits inside the request so that it appears when the submission starts, not while
    // the confirmation is still open.
    request() {
      toast(lang('Submitting Z-Report to TRA...', 'Inawasilisha Ripoti ya Z TRA...'), 'info');
      return companyData.call('POST /tra-vfd/zreport', { body: { profileId } });
    },
    success({ ackCode, znumber }) {
      // A code missing from the answer is shown as a dash: without `ackCode` and with `znumber` 12
      // the text reads `ACK: — ZNUM: 12`.
      const codes = `ACK: ${ackCode ?? '—'} ZNUM: ${znumber ?? '—'}`;
      return lang(`Z-Report submitted. ${codes}`, `Ripoti ya Z imewasilishwa. ${codes}`);
    },
    failure: refusedAs(lang('Z-Report failed: ', 'Ripoti ya Z imeshindwa: '), lang('unknown', 'haijulikani')),
  });
}

/**
 * The counterpart of `enableProfile`, which sets the status back to `active`; that is why the
 * question can promise that the device may be enabled again.
 */
export function deactivateProfile(profile: DeviceProfile) {
  return runRequest({
    confirm: lang(
      'Deactivate this VFD device profile? You can re-enable it later.',
      'Zima kifaa hiki cha VFD? Unaweza kukiwasha tena baadaye.',
    ),
    request: () =>
      companyData.call('DELETE /tra-vfd/profiles/:profileId', { params: profileParams(profile), bare: true }),
    success: lang('Profile deactivated', 'Kifaa kimezimwa'),
    failure: refusedAs(lang('Error: ', 'Hitilafu: '), lang('Failed to deactivate', 'Imeshindwa kuzima')),
  });
}

export function enableProfile(profile: DeviceProfile) {
  return runRequest({
    request: () =>
      companyData.call('PUT /tra-vfd/profiles/:profileId', {
        params: profileParams(profile),
        body: { status: 'active' },
        bare: true,
      }),
    success: lang('Profile enabled', 'Kifaa kimewashwa'),
  });
}
