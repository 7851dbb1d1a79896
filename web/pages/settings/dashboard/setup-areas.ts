/*
 * Decides which parts of the workspace count as set up. readWorkspace gathers four separately
 * loaded sources into one result, and setupAreas turns that result into an ordered list of areas
 * with a done flag each. The second step makes no requests, so it can run on every render. Hidden
 * modules take their areas out of the list, which changes the total that a reader of the list will
 * count.
 */
import {
  Building2,
  CloudUpload,
  CreditCard,
  Landmark,
  LayoutTemplate,
  type LucideIcon,
  MessageSquareText,
  Palette,
  ReceiptText,
} from 'lucide-preact';
import type { DriveStatus } from '#contract/backup/drive-backup.ts';
import type { NotificationSettings } from '#contract/notifications/senders.ts';
import { GATEWAY_KEYS, type GatewaySettings, gatewayStateOf, isGatewayConnected } from '#contract/payments/gateways.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { driveStatus } from '#features/cloud-backup/drive-status.ts';
import { notificationSettings } from '#features/notification-settings.ts';
import { hasPaymentDetails } from '#features/onboarding/payment-details.ts';
import { gatewaySettings } from '#features/payment-gateways/gateway-settings.ts';
import { present } from '#ui/present.ts';
import { isModuleShown } from '../frame/visibility.ts';

/**
 * Holds all a card needs: where to go, what to show and whether the work is done.
 */
export interface SetupArea {
  /** The section that manages it. */
  tab: string;
  icon: LucideIcon;
  name: string;
  description: string;
  /**
   * Means that the settings or connections hold what the area asks for, not that anybody has
   * visited the section.
   */
  done: boolean;
}

/**
 * The four sources must all be present, since each one decides at least one area.
 */
interface Workspace {
  settings: TenantSettings;
  gateways: GatewaySettings;
  senders: NotificationSettings;
  drive: DriveStatus;
}

/** Fails as a whole: an area that could not be read must not be counted as undone. */
export async function readWorkspace(): Promise<Result<Workspace>> {
  // The loads start together, so the wait is as long as the slowest one and not the sum of the
  // four.
  const [settings, gateways, senders, drive] = await Promise.all([
    tenantSettings.load(),
    gatewaySettings.load(),
    notificationSettings.load(),
    driveStatus.load(),
  ]);
  // These checks run in a fixed order, so when several loads fail the earliest in this order is
  // returned. They also narrow the types, which lets the mapper below read each data field.
  if (!settings.ok) return settings;
  if (!gateways.ok) return gateways;
  if (!senders.ok) return senders;
  return mapResult(drive, (status) => ({
    settings: settings.data,
    gateways: gateways.data,
    senders: senders.data,
    drive: status,
  }));
}

/**
 * Areas come out in the order written here.
 */
export function setupAreas({ settings, gateways, senders, drive }: Workspace): SetupArea[] {
  // Several keys in one call are left to settingText to combine into one text. Company profile
  // makes three calls joined by && instead, so its name, TIN and address must each have text.
  const has = (...keys: string[]) => settingText(settings, ...keys) !== '';
  // A hidden module leaves false in the array, and present drops it: with accounting and payments
  // both hidden, 8 entries become 6. One connected gateway is enough for online payments, and a
  // gateway without a state counts as not connected. For SMS and email, the email sender is looked
  // at only when the SMS one is null or undefined.
  return present([
    {
      tab: 'company',
      icon: Building2,
      name: lang('Company profile', 'Wasifu wa kampuni'),
      description: lang('Your name, TIN and address.', 'Jina, TIN na anwani yako.'),
      done: has('companyName') && has('tin') && has('address'),
    },
    {
      tab: 'branding',
      icon: Palette,
      name: lang('Branding', 'Chapa'),
      description: lang('Your logo and brand colour.', 'Nembo na rangi ya chapa yako.'),
      done: has('logoUrl', 'brandColor'),
    },
    {
      tab: 'payment-details',
      icon: Landmark,
      name: lang('Payment details', 'Maelezo ya malipo'),
      description: lang('Where customers should pay you.', 'Wateja wakulipe wapi.'),
      done: hasPaymentDetails(settings),
    },
    {
      tab: 'templates',
      icon: LayoutTemplate,
      name: lang('Document templates', 'Violezo vya hati'),
      description: lang('The look of your printed documents.', 'Mwonekano wa hati zako.'),
      done: Boolean(settings.templateSettings),
    },
    isModuleShown('accounting') && {
      tab: 'invoices',
      icon: ReceiptText,
      name: lang('Invoice numbering', 'Namba za ankara'),
      description: lang('Prefix, next number and terms.', 'Kiambishi, namba inayofuata na masharti.'),
      done: has('invoiceNumberPrefix'),
    },
    isModuleShown('payments') && {
      tab: 'online-payments',
      icon: CreditCard,
      name: lang('Online payments', 'Malipo ya mtandaoni'),
      description: lang('Collect by mobile money and card.', 'Pokea malipo kwa simu na kadi.'),
      done: GATEWAY_KEYS.some((key) => isGatewayConnected(gatewayStateOf(gateways, key)?.status)),
    },
    {
      tab: 'integrations',
      icon: MessageSquareText,
      name: lang('SMS and email', 'SMS na barua pepe'),
      description: lang('Send under your own name.', 'Tuma kwa jina lako mwenyewe.'),
      done: Boolean(senders.sms ?? senders.email),
    },
    {
      tab: 'backups',
      icon: CloudUpload,
      name: lang('Backups', 'Nakala rudufu'),
      description: lang('A nightly copy in your Google Drive.', 'Nakala ya kila usiku kwenye Google Drive yako.'),
      done: drive.connected,
    },
  ]);
}
