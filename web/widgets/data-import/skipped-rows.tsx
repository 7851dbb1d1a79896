/*
 * Warns which rows an import will leave out and why, listing the first few and counting the rest.
 */
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import type { ImportIssue } from './import-spec.ts';
import './data-import.css';

/**
 * Keeps the notice short when a large file has many bad rows.
 */
const ISSUES_LISTED = 6;

/** `isAll` when no other row is left to import. */
export function SkippedRows({ issues, isAll }: { issues: readonly ImportIssue[]; isAll?: boolean }) {
  const { length } = issues;
  // With 8 issues, 6 are listed and more is 2. With 6 or fewer it is zero or negative, and the
  // closing line is left out.
  const more = length - ISSUES_LISTED;
  // Callers can render this without checking for issues first.
  if (length === 0) return null;
  return (
    <Notice tone="warning">
      <div class="vdt-issue">
        <strong>
          {lang(
            `${counted(length, 'row')} will be skipped.`,
            length === 1 ? 'Mstari 1 utarukwa.' : `Mistari ${length} itarukwa.`,
          )}
        </strong>
        {!isAll && lang(' Everything else still imports.', ' Mingine yote itaingizwa.')}
        <ul>
          {issues.slice(0, ISSUES_LISTED).map(({ row, message }) => (
            <li>{lang(`Row ${row} — ${message}`, `Mstari ${row} — ${message}`)}</li>
          ))}
          {more > 0 && <li>{lang(`…and ${more} more`, `…na ${more} zaidi`)}</li>}
        </ul>
      </div>
    </Notice>
  );
}
