import { readFileSync } from 'node:fs';
import path from 'node:path';
import { parseVault, serializeVault } from '#contract/app/auth-snapshot.ts';
import type { DesktopHost } from './host/desktop-host.ts';
import { reasonText } from './loose-values.ts';
import { writeFileAtomically } from './user-files.ts';

/** The signed-in session, kept outside the pages' storage so that it outlives a change of web bundle. */
export function openVaultFile(host: Pick<DesktopHost, 'paths' | 'encryption'>) {
  const file = path.join(host.paths.userData, 'auth-vault');
  let lastWritten: string | undefined;

  function read(): string {
    try {
      const bytes = readFileSync(file);
      const plain = bytes.toString('utf8');
      // A vault written while the system offered no encryption is still good.
      return plain.startsWith('{') ? plain : (host.encryption()?.decrypt(bytes) ?? '');
    } catch {
      return '';
    }
  }

  function write(raw: unknown): void {
    const text = serializeVault(parseVault(raw));
    if (text === lastWritten) return;
    try {
      writeFileAtomically(file, host.encryption()?.encrypt(text) ?? text);
      lastWritten = text;
    } catch (error) {
      console.warn('[auth-vault] write failed:', reasonText(error));
    }
  }

  return { read, write };
}
