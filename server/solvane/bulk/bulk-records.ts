import type { TableName } from '#contract/record-names.ts';
import type {
  BulkSettings,
  BulkTemplate,
  Campaign,
  CampaignAudience,
  CampaignRecipient,
  ContactInput,
} from '#contract/solvane/bulk.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';

export type Contact = ContactInput & { id: string; optedOut?: boolean };

export interface SentRow extends CampaignRecipient {
  body: string;
  parts: number;
}

export interface StoredCampaign extends Campaign {
  audience: CampaignAudience;
  /** A repeat counts from here, so that one on the 31st comes back to the 31st after a short month. */
  firstScheduledFor?: string;
  senderName?: string;
  failedCount?: number;
  skippedCount?: number;
  credits?: number;
  /** The campaign that has taken over its failed recipients. */
  resentAs?: string;
}

type BulkNoun = 'campaign' | 'contact' | 'group' | 'sending' | 'template';

function defineBulkRecords<Row extends { id: string }>(noun: BulkNoun, idPrefix: string, inBackups = true) {
  const name: TableName = `solvane-bulk-${noun}`;
  return defineCollection<Row, 'id'>({
    name,
    module: 'solvane',
    noun,
    idField: 'id',
    idPrefix,
    inBackups,
  });
}

export const contacts = defineBulkRecords<Contact>('contact', 'p');
export const groups = defineBulkRecords<{ id: string; name: string; description?: string }>('group', 'g');
export const templates = defineBulkRecords<BulkTemplate>('template', 't');
// Not in backups: going back to an earlier day must not send a campaign again.
export const campaigns = defineBulkRecords<StoredCampaign>('campaign', 'c', false);
/** A campaign's rows, under its id. */
export const sendings = defineBulkRecords<{ id: string; rows: SentRow[] }>('sending', 's', false);

export const bulkSettings = defineCompanyValue<BulkSettings>(
  'solvane-bulk-settings',
  {
    birthdayEnabled: false,
    birthdayTemplate: 'Heri ya siku ya kuzaliwa, {jina_kwanza}! Tunakutakia mwaka wenye baraka.',
    birthdayHour: 9,
    optOutFooter: '',
  },
  { module: 'solvane' },
);
