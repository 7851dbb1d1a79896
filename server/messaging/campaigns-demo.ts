/*
 * Fills a demo company with messaging history: SMS campaigns, WhatsApp conversations and a
 * campaign, marketing email and an email sequence. It goes mostly through the company's own API,
 * and turns the clock back with asOf where something must look as if it happened earlier. The
 * contacts demo has to run first, because campaigns find their groups by label among the audiences
 * that exist by then.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import { DAY_MS, HOUR_MS } from '#contract/durations.ts';
import { DEFAULT_TEMPLATES } from '#contract/messaging/templates.ts';
import { contactsDemo } from '#server/crm/contacts-demo.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { readable } from '#server/platform/language.ts';
import { connectedLines } from '#server/social-media/connections.ts';
import { receiveMessage } from '#server/social-media/whatsapp-messages.ts';
import { audienceGroups } from './audiences.ts';
import { executeSmsCampaign } from './sms-campaigns.ts';

/**
 * Name, group label, days ago and text. The label must equal the readable label of an existing
 * group, or the campaign gets no group keys.
 */
const SENT_CAMPAIGNS = [
  [
    'Bei mpya za saruji',
    'Contractors',
    6,
    'Habari {first_name}, saruji sasa ni TSh 17,500 kwa mfuko kuanzia mifuko 100. Kilimanjaro Hardware.',
  ],
  [
    'Mafunzo ya mafundi',
    'Fundis',
    4,
    'Fundi {first_name}, karibu mafunzo ya bure ya kupaka rangi Jumamosi saa tatu, Nyerere Road.',
  ],
  [
    'Weekend opening hours',
    'All contacts',
    2,
    'Dear {first_name}, we now open on Sundays from 9am to 1pm. Karibu Kilimanjaro Hardware.',
  ],
] as const;

/**
 * Hours ago, phone, name and text, oldest first. Baraka's question is 3 hours old, which keeps the
 * 24-hour window for a free text reply open.
 */
const RECEIVED = [
  [50, '0767450318', 'Godfrey', 'STOP'],
  [30, '0655207964', 'Fundi Saidi', 'Mna gundi ya vigae? Nahitaji mifuko 12.'],
  [3, '0754310442', 'Baraka', 'Habari, bei ya nondo za mm 12 ni ngapi leo?'],
  [1, '0688402117', 'Mama Tumaini', 'Do you deliver roofing sheets to Kigamboni?'],
] as const;

const ago = (milliseconds: number) => new Date(Date.now() - milliseconds);

/**
 * Turns a label into the keys of all groups that carry it; a label that matches none gives an
 * empty list, not an error.
 */
function groupKeysOf({ context }: DemoCompany, label: string): string[] {
  return audienceGroups(context).flatMap((group) => (readable(group.label) === label ? [group.key] : []));
}

async function fillSms(company: DemoCompany): Promise<void> {
  const create = (name: string, group: string, body: string, scheduledFor?: string) =>
    company.api.post<{ campaignId: string }>('/api/bulk-sms/campaigns', {
      name,
      body,
      scheduledFor,
      senderId: '',
      audienceSegment: group,
      groupKeys: groupKeysOf(company, group),
      estimatedRecipients: 4,
    });
  for (const [name, group, daysAgo, body] of SENT_CAMPAIGNS) {
    const sentAt = ago(daysAgo * DAY_MS);
    const { campaignId } = await create(name, group, body, sentAt.toISOString());
    // The campaign runs under the clock of its own sending time, so a campaign of 6 days ago is
    // executed as of that day and not as of now.
    asOf(sentAt, () => executeSmsCampaign(company.context, campaignId));
  }
  // Set for 09:00 East Africa time five days ahead: filled on 1 March, it is due on 6 March. It is
  // left to wait, so the demo also shows a campaign still to come.
  await create(
    'Ofa ya mabati',
    'Contractors',
    'Habari {first_name}, mabati ya geji 28 yana punguzo la 8% wiki hii.',
    `${addDays(today(), 5)}T09:00+03:00`,
  );
  // Has no time and is not executed here, unlike the campaigns above.
  await create('Thank you note', 'Contractors', 'Asante {first_name} for building with us this year.');
}

async function fillWhatsApp(company: DemoCompany): Promise<void> {
  const { api, context } = company;
  // Connects a line only when there is none, so a company that already has one keeps using it.
  if (connectedLines(context).length === 0) {
    await api.post('/api/social-media/whatsapp/connect-manual', {
      phoneNumberId: '255222184400',
      wabaId: '1',
      accessToken: 'sandbox',
    });
  }
  const phoneNumberId = connectedLines(context)[0]?.phoneNumberId ?? '';
  for (const [hoursAgo, phone, name, text] of RECEIVED) {
    // Each message is received as of its own hour, which decides both its place in the
    // conversation and whether the reply window is still open.
    asOf(ago(hoursAgo * HOUR_MS), () => receiveMessage(context, phoneNumberId, { phone, name, text }));
  }
  // Sent at the present time, in answer to the message received 3 hours ago.
  await api.post('/api/social-media/whatsapp/send', {
    phoneNumberId,
    to: '0754310442',
    type: 'text',
    text: 'Salama Baraka. Nondo mm 12 ni TSh 24,000 kwa kipande.',
  });
  // Only created, not started. The first body parameter is a placeholder for the person's name,
  // the second is the same for everyone.
  await api.post('/api/whatsapp/campaigns', {
    name: 'Paint week',
    phoneNumberId,
    templateName: 'weekly_offer',
    templateLanguage: 'en',
    templateCategory: 'MARKETING',
    headerFormat: 'NONE',
    bodyParams: ['{first_name}', '15% off all paint'],
    groupKeys: groupKeysOf(company, 'All contacts'),
    requireOptIn: true,
    sendWindowStartHour: 9,
    sendWindowEndHour: 18,
  });
}

async function fillEmail({ api }: DemoCompany): Promise<void> {
  await api.post('/api/email/send-marketing', {
    recipients: [{ email: 'baraka@mwakyusabuilders.test' }, { email: 'halima@bahari.test' }],
    subject: 'Our new wholesale price list',
    bodyHtml: '<p>Cement, steel and roofing prices for this quarter are out.</p>',
  });
  // The second step follows 3 days after the lead reached the stage, not 3 days after the sequence
  // was created.
  await api.post('/api/email/automations', {
    name: 'Welcome new leads',
    audienceStage: 'lead',
    steps: [
      {
        delayDays: 0,
        subject: 'Karibu Kilimanjaro Hardware',
        body: 'Dear {first_name}, thank you for your enquiry. We deliver across Dar es Salaam and Arusha.',
      },
      {
        delayDays: 3,
        subject: 'Shall we price your materials?',
        body: 'Dear {first_name}, send us your bill of quantities and we will quote within a day.',
      },
    ],
  });
}

export const campaignsDemo = defineDemo({
  name: 'campaigns',
  needs: [contactsDemo],
  // Templates, SMS, WhatsApp and email are filled in turn, each awaited, so a failing call stops
  // the demo instead of leaving later parts to run on.
  async fill(company) {
    for (const template of DEFAULT_TEMPLATES) await company.api.post('/api/notifications/templates', template);
    await fillSms(company);
    await fillWhatsApp(company);
    await fillEmail(company);
  },
});
