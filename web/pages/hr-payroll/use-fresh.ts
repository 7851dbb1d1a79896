import { useLayoutEffect } from 'preact/hooks';

/** Reads these again each time the section opens: employees send requests while HR has the page open. */
export function useFresh(...resources: { invalidate(): void }[]): void {
  useLayoutEffect(() => {
    for (const resource of resources) resource.invalidate();
  }, []);
}
