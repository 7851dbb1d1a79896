/*
 * Reports how much storage a company takes, and what its modules and message channels did this
 * month. Storage adds up database bytes and backups. The monthly report groups audit records by
 * module and counts sent messages by channel, both from the start of the month's first day.
 */
import { startOfDay, startOfMonth, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import {
  type ChannelUsage,
  type ModuleUsage,
  type MonthUsage,
  type StorageUsage,
  USAGE_MODULES,
  usageAuditModuleKey,
} from '#contract/tenants/usage.ts';
import { backupBytes } from '#server/backup/backup-store.ts';
import { sentMessages } from '#server/messaging/sent-messages.ts';
import { defineArea } from '#server/platform/area.ts';
import { auditRecords } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';

const QUOTA_MB = 2048;
const MEGABYTE = 1024 * 1024;

/**
 * SQLite's total gives 0 where sum would give null, so a company without files still gets a
 * figure. octet_length counts the bytes of text, where length would count characters. Both
 * subqueries share the one bound tenant id.
 */
const STORED_BYTES = `SELECT
  (SELECT total(octet_length(data)) FROM records WHERE tenant_id = ?1) +
  (SELECT total(length(bytes)) FROM files WHERE tenant_id = ?1) AS bytes`;

// Summed by the database, since a busy company writes tens of thousands of audit records a month.
const ACTIVITY_SINCE = `SELECT data ->> 'entityType' AS entityType, count(*) AS actions,
    total(data ->> 'action' = 'created') AS created, max(data ->> 'createdAt') AS lastUsedAt
  FROM records WHERE collection = ? AND tenant_id = ? AND data ->> 'createdAt' >= ?
  GROUP BY 1 ORDER BY lastUsedAt DESC`;

function moduleUsage({ db, tenantId }: TenantContext, since: string): ModuleUsage[] {
  const kinds = db.all<Omit<ModuleUsage, 'module'> & { entityType: string }>(
    ACTIVITY_SINCE,
    auditRecords.name,
    tenantId,
    since,
  );
  // Starts from the list of modules, so an idle one still appears, with zeros and no lastUsedAt.
  return USAGE_MODULES.map((module) => {
    // Several entity types may belong to one module. The filter keeps the query's order, latest
    // first, so own[0] holds the module's last use.
    const own = kinds.filter(({ entityType }) => usageAuditModuleKey(entityType) === module);
    return {
      module,
      actions: sumBy(own, (kind) => kind.actions),
      created: sumBy(own, (kind) => kind.created),
      lastUsedAt: own[0]?.lastUsedAt,
    };
  });
}

function channelUsage(context: TenantContext, since: string): ChannelUsage[] {
  const messages = sentMessages.list(context).filter(({ createdAt }) => createdAt >= since);
  return (['sms', 'email', 'whatsapp'] as const).map((channel) => {
    const own = messages.filter((message) => message.channel === channel);
    // The cost stays undefined when no message carries one, which tells an unknown cost from a
    // cost of zero.
    const costTzs = own.some((message) => message.costTzs !== undefined)
      ? sumBy(own, (message) => message.costTzs)
      : undefined;
    // The outbox reports no delivery, good or bad.
    return { channel, sent: own.length, costTzs };
  });
}

export const usageArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /tenants/storage/usage', (context): StorageUsage => ({
      totalUsedMb:
        ((context.db.first<{ bytes: number }>(STORED_BYTES, context.tenantId)?.bytes ?? 0) + backupBytes(context)) /
        MEGABYTE,
      totalQuotaMb: QUOTA_MB,
    })),
    serve('GET /tenants/usage', { admin: true }, (context): MonthUsage => {
      const firstDay = startOfMonth(today());
      const since = startOfDay(firstDay);
      return {
        month: firstDay.slice(0, 7),
        modules: moduleUsage(context, since),
        channels: channelUsage(context, since),
      };
    }),
  ],
});
