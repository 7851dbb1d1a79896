/*
 * Registers the hotel's SMS and email texts for guests as the module loads, and sends one of them,
 * the reservation confirmation. Sending gathers the values from the guest, the room type and the
 * stay, fills the text for the chosen channel and passes it on with the notification's key. A
 * guest who cannot be reached on that channel is refused before anything is sent.
 */
import { formatDayFirst } from '#contract/calendar-day.ts';
import { isEmailAddress } from '#contract/email-address.ts';
import type { StoredReservation } from '#contract/hotel/stays.ts';
import { dispatchMessage } from '#server/messaging/sent-messages.ts';
import { sendSms } from '#server/messaging/text-messages.ts';
import { defineNotification, notificationText } from '#server/notifications/catalog.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { guests, roomTypes } from './records.ts';

defineNotification({
  module: 'hotel',
  key: 'hotel-welcome',
  name: 'Welcome to a new guest',
  nameSw: 'Ukaribisho wa mgeni mpya',
  channels: ['sms'],
  defaults: {
    smsBody: 'Karibu {{company}}, {{guestName}}! Tunafurahi kukuhudumia.',
    smsBodyEn: 'Welcome to {{company}}, {{guestName}}! We are glad to have you.',
  },
});

defineNotification({
  module: 'hotel',
  key: 'hotel-checkin',
  name: 'Guest checked in',
  nameSw: 'Mgeni ameingia',
  channels: ['sms'],
  defaults: {
    smsBody: 'Karibu {{guestName}}. Chumba chako ({{roomType}}) kiko tayari. {{company}}',
    smsBodyEn: 'Welcome {{guestName}}. Your {{roomType}} room is ready. {{company}}',
  },
});

/**
 * The result is kept because sendConfirmation needs it to find the texts and the key. Each
 * placeholder here must have an entry of the same name in the values there, so a new one has to be
 * added in both places.
 */
const confirmation = defineNotification({
  module: 'hotel',
  key: 'hotel-confirmation',
  name: 'Reservation confirmation',
  nameSw: 'Uthibitisho wa nafasi',
  channels: ['sms', 'email'],
  defaults: {
    smsBody: '{{company}}: {{guestName}}, nafasi yako {{code}} ({{roomType}}) ni {{checkIn}} hadi {{checkOut}}.',
    smsBodyEn:
      '{{company}}: {{guestName}}, your reservation {{code}} ({{roomType}}) is for {{checkIn}} to {{checkOut}}.',
    emailSubject: 'Your reservation {{code}} at {{company}}',
    emailTextBody: 'Dear {{guestName}}, your reservation {{code}} ({{roomType}}) is for {{checkIn}} to {{checkOut}}.',
  },
});

export function sendConfirmation(context: TenantContext, stay: StoredReservation, channel: 'sms' | 'email'): void {
  const { firstName, phone, email } = guests.get(context, stay.guestId);
  // The keys are the placeholder names used in the texts, so renaming one means changing the texts
  // too.
  const values = {
    company: companyOf(context).displayName,
    guestName: firstName,
    code: stay.code,
    roomType: roomTypes.get(context, stay.roomTypeId).name,
    checkIn: formatDayFirst(stay.checkIn),
    checkOut: formatDayFirst(stay.checkOut),
  };
  // A text is filled only when its channel asks for it, so an SMS does not touch the email's
  // subject or body.
  const text = (field: 'smsBody' | 'emailSubject' | 'emailTextBody') =>
    notificationText(context, confirmation, field, values);
  if (channel === 'sms') {
    // A refusal ends the call, so sendSms gets a phone that is not empty.
    if (!phone) refuse(400, 'no_phone', ['This guest has no phone number.', 'Mgeni huyu hana namba ya simu.']);
    sendSms(context, { to: phone, body: text('smsBody'), templateKey: confirmation.key });
  } else {
    // This checks the form of the address, so a malformed one is refused like a missing one,
    // whereas a phone only has to be present.
    if (!isEmailAddress(email))
      refuse(400, 'no_email', ['This guest has no email address.', 'Mgeni huyu hana barua pepe.']);
    dispatchMessage(
      context,
      { channel, to: email, subject: text('emailSubject'), text: text('emailTextBody') },
      { templateKey: confirmation.key },
    );
  }
}
