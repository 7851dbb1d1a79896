// One download or opening runs at a time. A job that was dismissed or replaced changes nothing when it ends.
import { setError } from '../session/banner.ts';
import { sessionSignal } from '../session/mail-session.ts';
import { describeSaveLocation, handsFilesToDevice, openAttachment, saveBlob } from './device-files.ts';
import { type FileKind, previewOf } from './file-kinds.ts';

export interface HeldFile {
  name: string;
  blob: Blob;
}

export interface Job {
  phase: 'busy' | 'opening' | 'ok' | 'err';
  name: string;
  /** Once it is saved. */
  file?: HeldFile;
  /** Empty where the browser kept it. */
  location?: string;
  retry: () => unknown;
}

export interface Preview {
  name: string;
  percent?: number;
  /** Absent while the bytes are on their way. */
  content?: { kind: FileKind; blob: Blob };
  retry?: () => unknown;
}

type Fetch = (onProgress: (percent: number) => void) => Promise<Blob>;

export const shownJob = sessionSignal<Job | undefined>(undefined);
export const shownPreview = sessionSignal<Preview | undefined>(undefined);

export const isJobRunning = () => ['busy', 'opening'].includes(shownJob.value?.phase ?? '');

/** `work` answers what the card shows in the end, if anything. */
async function runJob(job: Job, work: (isWanted: () => boolean) => Promise<Job | undefined>): Promise<void> {
  if (isJobRunning()) return;
  shownJob.value = job;
  const isWanted = () => shownJob.peek() === job;
  const outcome = await work(isWanted).catch((): Job => ({ ...job, phase: 'err' }));
  if (isWanted()) shownJob.value = outcome;
}

async function save(job: Job, file: HeldFile): Promise<Job | undefined> {
  const { mode, label } = describeSaveLocation(await saveBlob(file.blob, file.name), file.name);
  return mode === 'none' ? undefined : { ...job, phase: 'ok', file, location: label };
}

export function downloadFile(name: string, fetchBytes: () => Promise<Blob>): Promise<void> {
  const job: Job = { phase: 'busy', name, retry: () => downloadFile(name, fetchBytes) };
  return runJob(job, async (isWanted) => {
    const blob = await fetchBytes();
    return isWanted() ? save(job, { name, blob }) : undefined;
  });
}

export function openWithApp(file: HeldFile): Promise<void> {
  const job: Job = { phase: 'opening', name: file.name, retry: () => openWithApp(file) };
  return runJob(job, () => openAttachment(file.blob, file.name).then(() => undefined));
}

/** Where a file that cannot be previewed goes: to the device's own app, else to the downloads. */
const handOver = ({ name, blob }: HeldFile) =>
  handsFilesToDevice() ? openWithApp({ name, blob }) : downloadFile(name, () => Promise.resolve(blob));

/** A file that is expected to have a preview shows its progress there, and any other on the card. */
export async function openFile(name: string, fetchBytes: Fetch, expectsPreview: boolean): Promise<void> {
  if (isJobRunning()) return;
  const retry = () => openFile(name, fetchBytes, expectsPreview);
  const job: Job = { phase: 'busy', name, retry };
  shownJob.value = expectsPreview ? undefined : job;
  if (expectsPreview) shownPreview.value = { name };
  let own = shownPreview.peek();
  const isWanted = () => (expectsPreview ? shownPreview.peek() === own : shownJob.peek() === job);
  const report = (change: Partial<Preview>) =>
    expectsPreview && isWanted() && (shownPreview.value = own = { name, ...change });

  const blob = await fetchBytes((percent) => report({ percent })).catch(() => undefined);
  const content = blob && (await previewOf(blob, name));
  if (!isWanted()) return;
  if (!blob && expectsPreview) return void report({ retry });
  shownJob.value = blob ? undefined : { ...job, phase: 'err' };
  if (!blob) return setError('attachment_failed');
  shownPreview.value = content && { name, content };
  if (!content) await handOver({ name, blob });
}
