import { readFileSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';
import { outlineOf, type Shape } from './icon-outline.ts';

const ICON_IMPORT = /^import \{([^}]+)\} from 'lucide-preact';$/m;
const ICON_INDEX = fileURLToPath(import.meta.resolve('lucide-preact'));
const ICON_FACTORY = fileURLToPath(import.meta.resolve('#ui/display/outline-icon.ts'));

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

async function defineInPlace(specifier: string): Promise<string> {
  const [name = '', localName = name] = specifier.split(' as ');
  const file = iconFiles.get(name);
  if (!file) throw new Error(`The icon package has no ${name}.`);
  const { __iconData: icon }: { __iconData: { node: Shape[] } } = await import(file);
  return `const ${localName} = /* @__PURE__ */ __outlineIcon(${JSON.stringify(outlineOf(icon.node))});`;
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
      async handler(code) {
        const [statement, list] = ICON_IMPORT.exec(code) ?? [];
        if (!statement || !list) return null;
        const names = list.split(',').map((specifier) => specifier.trim());
        const icons = await Promise.all(names.filter((name) => name && !name.startsWith('type ')).map(defineInPlace));
        const factory = `import { outlineIcon as __outlineIcon } from ${JSON.stringify(ICON_FACTORY)};`;
        return factory + code.replace(statement, () => icons.join(''));
      },
    },
  };
}
