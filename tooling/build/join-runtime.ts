/*
 * Folds the bundler's helper chunk into the shell chunk once the bundle is generated. The handler
 * cuts the helpers' code from its export list, points the other chunks at the shell, and puts the
 * helpers at the shell's start as one object. A bundle without both chunks, or with a helper chunk
 * that the pattern does not match, is left as it was.
 */
import type { Plugin, Rolldown } from 'vite';

const JOINED = 'bundlerRuntime';

/** The helpers' chunk and the one that takes them in, if the bundle has both. */
export function runtimeAndShell(bundle: Rolldown.OutputBundle) {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
  const [runtime, shell] = ['rolldown-runtime', 'shell'].map((name) => chunks.find((chunk) => chunk.name === name));
  return runtime && shell && { runtime, shell };
}

/** The bundler gives its few helpers a file of their own, which costs every first visit a request. They join the shell. */
export function joinRuntime(): Plugin {
  return {
    name: 'vexla:join-runtime',
    enforce: 'post',
    generateBundle: {
      order: 'post',
      handler(_options, bundle) {
        const { runtime, shell } = runtimeAndShell(bundle) ?? {};
        const [, helpers, names] = /^(.*)export\{([^}]*)\};?\s*$/s.exec(runtime?.code ?? '') ?? [];
        if (!runtime || !shell || !helpers || !names) return;

        const nameOf = (file: string) => file.replace(/^assets\//, '');
        const importOf = new RegExp(`import\\{([^}]*)\\}from"\\./${nameOf(runtime.fileName)}";`);
        // Export syntax turned into object syntax: `a as t` becomes `t:a`, so a chunk that
        // imported `t` still finds it.
        const members = names.replaceAll(/(\w+) as (\w+)/g, '$2:$1');
        for (const chunk of Object.values(bundle)) {
          if (chunk.type !== 'chunk' || chunk === runtime) continue;
          const fetched = chunk === shell ? '' : `import{${JOINED}}from"./${nameOf(shell.fileName)}";`;
          // `import{t as e}` of the helpers becomes `const{t:e}=bundlerRuntime;`, after an import
          // of that object from the shell, which itself needs none.
          chunk.code = chunk.code
            .replace(importOf, (_import, used: string) => `${fetched}const{${used.replaceAll(' as ', ':')}}=${JOINED};`)
            .replaceAll(`"${runtime.fileName}"`, `"${shell.fileName}"`);
          if (chunk.code.includes(nameOf(runtime.fileName))) {
            throw new Error(`${chunk.fileName} asks for the bundler's helpers in a new way: see join-runtime.ts.`);
          }
        }
        shell.code = `const ${JOINED}=(()=>{${helpers}return{${members}}})();${shell.code}export{${JOINED}};`;
        delete bundle[runtime.fileName];
      },
    },
  };
}
