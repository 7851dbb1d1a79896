/*
 * Registers this phone with the server for push notices, through whichever of two plugins the
 * shell offers. PortalPush hands over its token directly, while PushNotifications reports it in an
 * event. Staff views and shells with neither plugin register nothing.
 */
import { readStored, writeStored } from '#core/storage/storage.ts';
import { phonePlugins } from '#core/surface/surface.ts';
import { DEVICE_KEY, isStaffView, portalByQuery } from '../session/visit.ts';
import { notices, openBell } from './bell.tsx';

function portalDeviceId(): string | null {
  if (!readStored(DEVICE_KEY))
    writeStored(DEVICE_KEY, `pd-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`);
  // Read back from storage, so that null, where no id was kept, ends the registration.
  return readStored(DEVICE_KEY);
}

export async function registerPortalPush(): Promise<void> {
  const { PortalPush, PushNotifications } = phonePlugins();
  const deviceId = !isStaffView() && (PortalPush ?? PushNotifications) && portalDeviceId();
  if (!deviceId) return;
  const register = (pushToken: string | undefined) =>
    pushToken &&
    portalByQuery.call('POST /portals/customer/devices', { body: { deviceId, pushToken, platform: 'android' } });

  if (PortalPush) {
    await register((await PortalPush.register())?.token);
  } else if (PushNotifications) {
    // The listeners are added before register is called, or the event that carries the token could
    // be missed.
    PushNotifications.addListener?.(
      'registration',
      (event) => void register(typeof event === 'string' ? event : (event.value ?? event.token)),
    );
    PushNotifications.addListener?.('pushNotificationActionPerformed', () => void openBell());
    PushNotifications.addListener?.('pushNotificationReceived', () => notices.invalidate());
    const answer = await PushNotifications.requestPermissions?.();
    // A plugin that has no permission request gives no answer, and is registered all the same.
    if (!answer || answer.receive === 'granted') await PushNotifications.register();
  }
}
