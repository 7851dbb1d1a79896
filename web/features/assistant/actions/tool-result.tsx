/*
 * Draws the result of a tool call as text, a list or rows of fields, followed by a button or link
 * for each file address found in it. `ToolResult` is the entry point: it gives the same value to
 * `Summary` for the visible part and to `findDownloadUrls` for the files. Long lists are cut short
 * here, while the choice of fields in a record is left to `resultRows`.
 */
import { FileArchive, FileImage, FileSpreadsheet, FileText, type LucideIcon } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { downloadAuthenticatedFile } from '#core/session/authenticated-links.ts';
import { formatAiResponse } from '#features/ai-answer/formatted-answer.tsx';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { withoutScaffolding } from '../texts/clean-text.ts';
import { asText, type DownloadLink, findDownloadUrls, isRecord, resultRows } from './call-summary.ts';

const MOST_SHOWN = 5;

export function ValueRows({ rows }: { rows: { label: string; value: string }[] }) {
  if (rows.length === 0) return null;
  return (
    <dl class="ai-mode-result-item">
      {rows.map(({ label, value }) => (
        <div class="ai-mode-action-row">
          <dt>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  );
}

function ResultList({ values }: { values: unknown[] }) {
  if (values.length === 0) return <em>{lang('No results found', 'Hakuna matokeo')}</em>;
  // Seven values give 2 more; five or fewer give zero or less, and the closing line is left out.
  const more = values.length - MOST_SHOWN;
  return (
    <>
      <strong>{lang(`${values.length} result(s)`, `matokeo ${values.length}`)}</strong>
      {values
        .slice(0, MOST_SHOWN)
        .map((value) => (isRecord(value) ? <ValueRows rows={resultRows(value)} /> : <p>{asText(value)}</p>))}
      {more > 0 && <p class="muted">{lang(`… and ${more} more`, `… na ${more} zaidi`)}</p>}
    </>
  );
}

function Summary({ result }: { result: unknown }) {
  if (typeof result === 'string') return formatAiResponse(withoutScaffolding(result));
  // Arrays must be caught before the `isRecord` test, which they would pass as well.
  if (Array.isArray(result)) return <ResultList values={result} />;
  if (!isRecord(result)) return <p>{asText(result)}</p>;
  // A record that wraps its list in `data` is shown as that list, and its other fields are not
  // drawn.
  return Array.isArray(result.data) ? <ResultList values={result.data} /> : <ValueRows rows={resultRows(result)} />;
}

function iconOf(ext: string): LucideIcon {
  if (['xlsx', 'xls', 'csv'].includes(ext)) return FileSpreadsheet;
  if (['png', 'jpg', 'jpeg'].includes(ext)) return FileImage;
  return ext === 'zip' ? FileArchive : FileText;
}

/** A plain link carries no token, so a file of our own server is fetched. */
function Download({ link: { url, label, ext } }: { link: DownloadLink }) {
  const address = safeWebUrl(url);
  if (!address) return null;
  // `as const` keeps the size as the literal 'small' rather than any string, so the same props can
  // be spread into both kinds of button.
  const look = {
    size: 'small',
    icon: iconOf(ext),
    children: label || `${WORDS.download()} ${ext.toUpperCase()}`,
  } as const;
  // The test is made on the address as the tool gave it, so only a relative path under `/api/`
  // takes the fetching route.
  if (!url.startsWith('/api/')) return <LinkButton {...look} newTab href={address} />;

  // A failed download ends in a toast instead of an unhandled rejection. Without a label the file
  // is saved under a name such as `download.pdf`.
  const save = () =>
    downloadAuthenticatedFile(url, label || `download.${ext}`).catch(() =>
      toast(lang('Could not download the file.', 'Imeshindwa kupakua faili.'), 'error'),
    );
  return <Button {...look} onClick={save} />;
}

export function ToolResult({ result }: { result: unknown }) {
  // An empty string, 0 and false draw nothing either, just like a missing result.
  if (!result) return null;
  return (
    <div class="ai-mode-tool-result">
      <Summary result={result} />
      {findDownloadUrls(result).map((link) => (
        <Download link={link} />
      ))}
    </div>
  );
}
