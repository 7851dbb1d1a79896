/*
 * Shows how much storage a company uses and what it did in a month, from two separate requests.
 * Each answer goes to its own Loaded, which hands the data to a render function, so the storage
 * bar and the month tables don't depend on each other. Storage figures first pass through
 * storageLevel, which settles the quota, the percentage and the tone before any text is built.
 * Both tables come from the one usage answer and carry its month as their description.
 */
import { HardDrive } from 'lucide-preact';
import { wholePercentOf } from '#contract/numbers.ts';
import type { ChannelUsage, ModuleUsage, MonthUsage, StorageUsage, UsageModule } from '#contract/tenants/usage.ts';
import { formatFileSize, MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { companyData } from '#core/session/company-data.ts';
import { formatCalendarDate, formatMonth } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import type { Tone } from '#ui/theme/tone.ts';

/**
 * In megabytes, like the totals it stands beside: 2048 / 1024 comes to 2 GB.
 */
const DEFAULT_QUOTA_MB = 2048;

/**
 * The tests run from the highest bound down, and each bound belongs to the more serious band: 69
 * is success, 70 and 89 are warning, 90 and above is danger.
 */
function toneOf(percent: number): Tone {
  if (percent >= 90) return 'danger';
  return percent >= 70 ? 'warning' : 'success';
}

function storageLevel({ totalUsedMb = 0, totalQuotaMb }: StorageUsage) {
  // With || a quota of 0 falls back as well as a missing one, so the percentage is never taken of
  // zero. A company without a quota that uses 1536 MB is at 75% of 2048, which toneOf makes a
  // warning.
  const quotaMb = totalQuotaMb || DEFAULT_QUOTA_MB;
  const percent = wholePercentOf(totalUsedMb, quotaMb);
  return { usedMb: totalUsedMb, quotaMb, percent, tone: toneOf(percent) };
}

const formatGb = (megabytes: number) => `${formatNumber(megabytes / 1024, 2)} GB`;

function StorageBar(usage: StorageUsage) {
  const { usedMb, quotaMb, percent, tone } = storageLevel(usage);
  // A young company's few megabytes would read as 0 GB.
  const used = usedMb < 100 ? formatFileSize(Math.round(usedMb * MEGABYTE)) : formatGb(usedMb);
  // The quota is shown in GB whatever its size, while a used amount under 100 MB has gone through
  // formatFileSize as bytes. The two halves of the label can therefore carry different units.
  const label = lang(`${used} of ${formatGb(quotaMb)} allocated`, `${used} kati ya ${formatGb(quotaMb)} zilizotengwa`);
  return <Progress label={label} value={percent} tone={tone} detail={`${percent}%`} />;
}

function MonthTables({ month, modules, channels }: MonthUsage) {
  // The Record type demands a name for every UsageModule, so a module added to the contract fails
  // to compile until it is named here. The names are built at render because lang is called for
  // them then.
  const moduleNames: Record<UsageModule, string> = {
    accounting: lang('Accounting', 'Uhasibu'),
    inventory: lang('Inventory', 'Stoki'),
    'hr-payroll': lang('HR & Payroll', 'Wafanyakazi na Mishahara'),
    crm: 'CRM',
    messaging: lang('Messaging', 'Jumbe'),
  };
  // Looked up by row.channel in the second table, so these keys must match the channel values of
  // the contract.
  const channelNames = { sms: 'SMS', email: WORDS.email(), whatsapp: 'WhatsApp' };
  return (
    <>
      <Card flush title={lang('Activity by module', 'Shughuli kwa moduli')} description={formatMonth(month)}>
        <Table<ModuleUsage>
          cards
          rows={modules}
          columns={[
            textColumn(lang('Module', 'Moduli'), (row) => moduleNames[row.module], { strong: true }),
            numberColumn(lang('Actions', 'Vitendo'), (row) => row.actions),
            numberColumn(lang('Records created', 'Rekodi mpya'), (row) => row.created),
            textColumn(
              lang('Last used', 'Ilitumika mwisho'),
              (row) => formatCalendarDate(row.lastUsedAt, { padDay: true }),
              { align: 'end' },
            ),
          ]}
        />
      </Card>
      <Card flush title={lang('Messages by channel', 'Jumbe kwa njia')} description={formatMonth(month)}>
        <Table<ChannelUsage>
          cards
          rows={channels}
          columns={[
            textColumn(lang('Channel', 'Njia'), (row) => channelNames[row.channel], { strong: true }),
            numberColumn(lang('Sent', 'Zilizotumwa'), (row) => row.sent),
            numberColumn(lang('Delivered', 'Zilizofika'), (row) => row.delivered),
            numberColumn(lang('Failed', 'Zilizoshindwa'), (row) => row.failed),
            amountColumn(lang('Estimated cost', 'Makadirio ya gharama'), (row) => row.costTzs),
          ]}
        />
      </Card>
    </>
  );
}

export function View() {
  // Both resources are requested before anything is drawn, so the tables don't wait for the
  // storage answer.
  const storage = companyData.useResource('GET /tenants/storage/usage');
  const usage = companyData.useResource('GET /tenants/usage');
  return (
    <Screen narrow title={lang('Storage & Usage', 'Nafasi na Matumizi')}>
      <Card
        icon={HardDrive}
        title={lang('Storage', 'Nafasi')}
        description={lang(
          'Records, uploaded files and server backups.',
          'Rekodi, mafaili yaliyopakiwa na nakala za seva.',
        )}
      >
        <Loaded resource={storage}>{StorageBar}</Loaded>
      </Card>
      <Loaded resource={usage}>{MonthTables}</Loaded>
    </Screen>
  );
}
