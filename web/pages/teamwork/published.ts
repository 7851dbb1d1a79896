/*
 * Re-exports the project and task members and saves base64 attachments as files.
 */
import { base64ToBytes } from '#core/files/base64.ts';
import { saveFile } from '#core/files/save-file.ts';

export { TWProjects } from './projects/project-members.ts';
export { TW } from './tasks/task-members.ts';

export const VEXLA_MODULE = 'teamwork';

export function downloadAttachment(base64: string, contentType?: string, filename?: string) {
  // `||` makes an empty type or name use the fallback too.
  const blob = new Blob([base64ToBytes(base64)], { type: contentType || 'application/octet-stream' });
  return saveFile(blob, filename || 'file');
}
