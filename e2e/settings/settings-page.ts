import type { Page } from '@playwright/test';

export const card = (page: Page, name: string) => page.getByRole('region', { name, exact: true });

/** Makes the server refuse one kind of request, until the returned function is called. */
export async function refuseRequests(page: Page, method: string, path: RegExp): Promise<() => Promise<void>> {
  await page.route(path, (route) =>
    route.request().method() === method
      ? route.fulfill({ status: 500, json: { message: 'The server is busy.' } })
      : route.fallback(),
  );
  return () => page.unroute(path);
}
