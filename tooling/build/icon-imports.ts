import { readFileSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';

const ICON_IMPORT = /^import \{([^}]+)\} from 'lucide-preact';$/gm;
const ICON_INDEX = fileURLToPath(import.meta.resolve('lucide-preact'));
const ICON_FACTORY = path.resolve(ICON_INDEX, '../createLucideIcon.mjs');

/** The file behind each name that the icon package exports. */
function readIconFiles(): Map<string, string> {
  const files = new Map<string, string>();
  for (const [, names = '', file = ''] of readFileSync(ICON_INDEX, 'utf8').matchAll(
    /^export \{(.+)\} from '(.+)';$/gm,
  )) {
    for (const [, name = ''] of names.matchAll(/default as (\w+)/g))
      files.set(name, path.resolve(ICON_INDEX, '..', file));
  }
  return files;
}

const iconFiles = readIconFiles();

/** The icon's drawing as source text, without the list keys, which nothing needs and which do not compress. */
function readDrawing(file: string): string | undefined {
  const drawing = /^const __iconData = (\{$.+?^\});$/ms.exec(readFileSync(file, 'utf8'))?.[1];
  return drawing?.replaceAll(/,\s*key: "\w+"/g, '').replaceAll(/\n\s*/g, '');
}

function defineInPlace(specifier: string): string {
  const [name = '', localName = name] = specifier.split(' as ');
  const file = iconFiles.get(name);
  const drawing = file && readDrawing(file);
  if (!drawing) return `import { ${specifier} } from 'lucide-preact';`;
  return `const ${localName} = /* @__PURE__ */ __createIcon(${drawing});`;
}

function defineIcons(_statement: string, list: string): string {
  const specifiers = list.split(',').map((specifier) => specifier.trim());
  return specifiers
    .filter((specifier) => specifier && !specifier.startsWith('type '))
    .map(defineInPlace)
    .join('');
}

/**
 * Writes each icon into the file that uses it. Through the package's index every page would seem to need some two
 * thousand icons, and as modules of their own the shared ones would each become a request for 200 bytes.
 */
export function iconImports(): Plugin {
  return {
    name: 'vexla:icon-imports',
    apply: 'build',
    enforce: 'pre',
    transform: {
      filter: { id: /\.tsx?$/, code: 'lucide-preact' },
      handler(code) {
        const written = code.replaceAll(ICON_IMPORT, defineIcons);
        return written === code ? null : `import __createIcon from ${JSON.stringify(ICON_FACTORY)};${written}`;
      },
    },
  };
}
