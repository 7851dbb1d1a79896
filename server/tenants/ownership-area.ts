/*
 * Lists a company's users for its administrators, and lets its owner hand the company over or
 * erase it. Both owner actions pass the admin check of the route first and requireOwner second.
 * Erasing clears database rows, media files and backups.
 */
import * as v from 'valibot';
import { eraseBackups } from '#server/backup/backup-store.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { members } from '#server/platform/company/members.ts';
import { ownerOf, ownership } from '#server/platform/company/owner.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { mediaFiles, unlinkMedia } from '#server/platform/media/media-store.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';

/**
 * Ownership is a separate record from roles, so an administrator who is not the owner is refused
 * with 403.
 */
function requireOwner(context: MemberContext): void {
  if (ownerOf(context)?.userId !== context.userId)
    refuse(403, 'owner_required', [
      'Only the owner of the company can do this.',
      'Ni mmiliki wa kampuni pekee anayeweza kufanya hivi.',
    ]);
}

/** The names written into the SQL come from the database's own catalogue. Rows that belong to a deleted row follow it. */
function eraseCompany(context: TenantContext): void {
  const { db, tenantId } = context;
  // Listed before the rows go, because afterwards nothing would tell which files on disk belong to
  // the company.
  const media = mediaFiles.list(context);
  // Finds each table with a tenant_id or owner column, so a new table that has one is covered
  // without a change here. Descending rowid takes later tables first, ahead of earlier ones they
  // may refer to.
  const owned = db.all<{ tableName: string; columnName: string }>(
    `SELECT tables.name AS tableName, columns.name AS columnName
     FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
     WHERE tables.type = 'table' AND columns.name IN ('tenant_id', 'owner') ORDER BY tables.rowid DESC`,
  );
  // A table or column name cannot be a bound parameter, so both are quoted into the text, while
  // the tenant id is bound.
  for (const { tableName, columnName } of owned)
    db.run(`DELETE FROM "${tableName}" WHERE "${columnName}" = ?`, tenantId);
  for (const file of media) unlinkMedia(context, file);
  eraseBackups(context);
}

export const ownershipArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /tenants/users', { admin: true }, (context) => ({
      users: members.list(context).map(({ userId, fullName, email }) => ({ userId, fullName, email })),
    })),

    serve(
      'POST /tenants/transfer-ownership',
      { admin: true, body: v.object({ newOwnerId: v.string() }) },
      (context) => {
        requireOwner(context);
        const heir = members.get(context, context.body.newOwnerId);
        // An heir who is already an administrator keeps their roles; a cashier becomes
        // company_admin. The limits on modules, branches and warehouses are lifted too, and
        // ownership moves after that.
        members.update(context, heir.userId, {
          roles: isAdmin(heir) ? heir.roles : ['company_admin'],
          moduleAccess: undefined,
          accessAllBranches: true,
          accessAllWarehouses: true,
        });
        ownership.merge(context, { ownerId: heir.userId });
        recordAudit(context, {
          entityType: 'company',
          entityId: context.tenantId,
          action: 'transferred',
          summary: heir.fullName,
        });
        return { ownerId: heir.userId };
      },
    ),

    serve('DELETE /tenants/:tenantId', { admin: true }, (context) => {
      // Comes before the owner check, so someone from another company gets a not-found answer
      // rather than owner_required.
      if (context.params.tenantId !== context.tenantId) refuseAsMissing('company');
      requireOwner(context);
      eraseCompany(context);
      return { deleted: true };
    }),
  ],
});
