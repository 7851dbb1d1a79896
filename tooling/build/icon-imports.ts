import { readFileSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';

const ICON_IMPORT = /^import \{([^}]+)\} from 'lucide-preact';$/gm;

/** The file behind each name that the icon package exports. */
function readIconFiles(): Map<string, string> {
  const index = fileURLToPath(import.meta.resolve('lucide-preact'));
  const files = new Map<string, string>();
  for (const [, names = '', file = ''] of readFileSync(index, 'utf8').matchAll(/^export \{(.+)\} from '(.+)';$/gm)) {
    for (const [, name = ''] of names.matchAll(/default as (\w+)/g)) files.set(name, path.resolve(index, '..', file));
  }
  return files;
}

const iconFiles = readIconFiles();

function importDirectly(specifier: string): string {
  const [name = '', localName = name] = specifier.split(' as ');
  const file = iconFiles.get(name);
  return file ? `import ${localName} from ${JSON.stringify(file)};` : `import { ${specifier} } from 'lucide-preact';`;
}

/**
 * Imports each icon from its own file. Through the package's index every page would seem to need some two thousand
 * icons, which slows the build and hides which ones a first view really uses.
 */
export function iconImports(): Plugin {
  return {
    name: 'vexla:icon-imports',
    apply: 'build',
    enforce: 'pre',
    transform: {
      filter: { id: /\.tsx?$/, code: 'lucide-preact' },
      handler: (code) =>
        code.replaceAll(ICON_IMPORT, (_statement, list: string) => {
          const specifiers = list.split(',').map((specifier) => specifier.trim());
          return specifiers
            .filter((specifier) => specifier && !specifier.startsWith('type '))
            .map(importDirectly)
            .join('');
        }),
    },
  };
}
