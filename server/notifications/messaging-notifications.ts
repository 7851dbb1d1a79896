/*
 * Adds the messaging module's notifications to the catalogue. Importing the file is what registers
 * them, so it exports nothing.
 */
import { defineNotification } from './catalog.ts';

defineNotification({
  module: 'messaging',
  key: 'messaging.low_sms_credits',
  name: 'SMS credits running low',
  nameSw: 'Salio la SMS linakaribia kuisha',
  channels: ['sms', 'email'],
  defaults: {
    emailSubject: 'Only {{balance}} SMS credits left',
    emailTextBody: '{{company}} has {{balance}} SMS credits left. Top up to keep your messages going out.',
    smsBody: '{{company}}: salio lako la SMS ni {{balance}}. Ongeza salio ili ujumbe uendelee kutumwa.',
    smsBodyEn: '{{company}}: you have {{balance}} SMS credits left. Top up to keep sending.',
  },
});

// The placeholders in these defaults, campaign, sent and failed, are the only ones that
// saveWording accepts in a company's own text.
defineNotification({
  module: 'messaging',
  key: 'messaging.campaign_finished',
  name: 'Campaign finished',
  nameSw: 'Kampeni imekamilika',
  channels: ['whatsapp'],
  defaults: { whatsappBody: 'Kampeni "{{campaign}}" imekamilika: ujumbe {{sent}} umetumwa, {{failed}} umeshindwa.' },
});
