import { AtRule, type Declaration, type Plugin, type Rule } from 'postcss';

const COLOUR = String.raw`(?:[#\w]+|\w+\((?:[^()]|\([^()]*\))*\))`;
const MIX = new RegExp(String.raw`color-mix\(\s*in \w+,\s*(${COLOUR}) (\d+)%,\s*(${COLOUR})\s*\)`, 'g');

/** Puts the stronger of its two colours in place of each mix. A faint tint turns grey, so that it still shows. */
export function withoutColourMix(value: string): string {
  const plain = value.replaceAll(MIX, (_mix, first: string, percent: string, second: string) => {
    if (Number(percent) >= 50) return first;
    return second === 'transparent' ? `rgb(128 128 128 / ${percent}%)` : second;
  });
  if (plain.includes('color-mix(')) throw new Error(`Write a mix as color-mix(in srgb, A 20%, B), not ${value}`);
  return plain;
}

function addFallback(rule: Rule): void {
  const declarations = rule.nodes.filter((node) => node.type === 'decl');
  const mixed = declarations.filter(({ value }) => value.includes('color-mix('));
  if (mixed.length === 0) return;

  // A repeated `border` would undo the `border-top-color` after it, so that is repeated too.
  const isAffected = ({ prop }: Declaration) => mixed.some((mix) => `${prop}-`.startsWith(`${mix.prop}-`));
  const fallback = new AtRule({ name: 'supports', params: 'not (color: color-mix(in srgb, red, red))' });
  fallback.append(declarations.filter(isAffected).map((each) => each.clone({ value: withoutColourMix(each.value) })));
  declarations.at(-1)?.after(fallback);
}

/** Chromium 109 has no `color-mix`, and a mix of variables cannot be worked out ahead. */
export const colourFallbacks: Plugin = {
  postcssPlugin: 'vexla:colour-fallbacks',
  Once(sheet) {
    sheet.walkRules((rule) => {
      if (!(rule.parent instanceof AtRule && rule.parent.name === 'keyframes')) addFallback(rule);
    });
  },
};
