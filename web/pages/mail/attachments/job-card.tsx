/*
 * Shows the current job as a card whose icon, tone and title follow its phase. A saved file adds
 * its size, its location and perhaps a button to open it, and a failure adds a retry. Dismissing
 * clears `shownJob`, which also tells a job still running that its outcome is no longer wanted.
 */
import { Check, Download, Eye, X } from 'lucide-preact';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { type HeldFile, isJobRunning, openFile, shownJob } from './attachment-jobs.ts';
import { handsFilesToDevice } from './device-files.ts';
import { kindOf } from './file-kinds.ts';
import './attachments.css';

/**
 * Titles are functions so that the language is read at each render. The preview sheet borrows the
 * two waiting titles.
 */
export const JOB_LOOKS = {
  busy: { icon: Download, tone: 'info', title: () => lang('Downloading…', 'Inapakua…') },
  opening: { icon: Eye, tone: 'info', title: () => lang('Opening…', 'Inafungua…') },
  ok: { icon: Check, tone: 'success', title: () => lang('Downloaded', 'Imepakuliwa') },
  err: { icon: X, tone: 'danger', title: () => lang('Could not get the file', 'Imeshindwa kupata faili') },
} as const;

/**
 * A device shell is offered every file, while a browser gets only the kinds it can preview:
 * `plan.docx` with an unknown type can be opened in a shell but not in a browser.
 */
export const canOpen = (name: string, type: string) => handsFilesToDevice() || kindOf(name, type) !== 'file';

/**
 * The bytes are already held, so there is no progress worth a preview. The job goes through the
 * card and ends in the preview or, for a file that has none, in `handOver`.
 */
const openSaved = ({ name, blob }: HeldFile) => openFile(name, () => Promise.resolve(blob), false);

export function JobCard() {
  const job = shownJob.value;
  if (!job) return null;
  const { file } = job;
  const { icon, tone, title } = JOB_LOOKS[job.phase];
  return (
    <div class="card mail-dl-card" role="status" data-phase={job.phase}>
      <IconBox icon={icon} tone={tone} />
      <div class="mail-dl-copy">
        <strong>{title()}</strong>
        <span class="muted truncate">{file ? `${job.name} · ${formatFileSize(file.blob.size)}` : job.name}</span>
        {file && (
          <span class="muted">{job.location || lang('Saved by your browser', 'Imehifadhiwa na kivinjari')}</span>
        )}
        {isJobRunning() && <Progress label={title()} />}
      </div>
      {file && canOpen(file.name, file.blob.type) && (
        <Button size="small" onClick={() => openSaved(file)}>
          {WORDS.open()}
        </Button>
      )}
      {job.phase === 'err' && (
        <Button size="small" onClick={job.retry}>
          {WORDS.retry()}
        </Button>
      )}
      <IconButton icon={X} size="small" label={lang('Dismiss', 'Ondoa')} onClick={() => (shownJob.value = undefined)} />
    </div>
  );
}
