/*
 * Checks that a file's first bytes outweigh its declared type, and that markup is refused under
 * either claim.
 */
import { expect, it } from 'vitest';
import { showableFile } from './open-uploaded-file.ts';

it.each([
  ['%PDF-1.7', 'text/html', 'application/pdf'],
  ['\u00FF\u00D8\u00FF\u00E0', '', 'image/jpeg'],
  ['<script>steal()</script>', 'application/pdf', undefined],
  ['<svg onload="steal()"/>', 'image/svg+xml', undefined],
])('judges %j by its bytes, not as the %s it claims to be', async (content, type, shownAs) => {
  const upload = new Blob([Buffer.from(content, 'latin1')], { type });
  expect((await showableFile(upload))?.blob.type).toBe(shownAs);
});
