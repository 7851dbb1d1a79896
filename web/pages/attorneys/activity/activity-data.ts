/*
 * Shares the firm's activity list and the small rules for showing an entry.
 */
import { ClipboardList, MapPin, NotebookPen, Pencil } from 'lucide-preact';
import type { Activity } from '#contract/attorneys/case-records.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { firm } from '../firm-data.ts';
import { teamMemberName } from '../pickers/team.ts';

export const activityLog = firm.list('GET /attorneys/activities', 'activities?');

export const activityTime = ({ occurredAt, createdAt }: Activity) => occurredAt || createdAt || '';

export const loggerOf = ({ authorName, createdByUserId }: Activity) => authorName || teamMemberName(createdByUserId);

/**
 * Patterns match the whole kind in either case: Court gets the clipboard, court_visit the pencil.
 */
export function activityIcon(kind = '') {
  if (/^(field_visit|institution)$/i.test(kind)) return MapPin;
  if (/^(court|filing_errand|hearing|filing)$/i.test(kind)) return ClipboardList;
  return /^(research|drafting)$/i.test(kind) ? NotebookPen : Pencil;
}

/**
 * Loading on demand also avoids a static import cycle, as the drawer imports this module.
 */
export const openActivity = async (activityId: string) =>
  void (await forDialog(import('./activity-drawer.tsx')))?.openActivityDrawer(activityId);
