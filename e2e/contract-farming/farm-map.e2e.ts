/*
 * Checks how a farm boundary gets in and what is computed from it: typed as coordinates, walked
 * with a simulated position, or imported from a KMZ archive that kmz builds in memory. The import
 * test is one long chain, in which the saved survey supplies the figures, the export, the 360°
 * view and finally the 3D view. Requests for 3D files are aborted or held back, to show that the
 * flat map stays in place until the 3D view can replace it.
 */
import { deflateRawSync } from 'node:zlib';
import type { Page, Route } from '@playwright/test';
import { press, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { downloadedText } from '#e2e/harness/downloads.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { farmBlobOf, storeFarmCopy } from '#server/farming/manage/farm-copy.ts';

/**
 * Holds one shape of each kind that matters: a track of two points, a line with a single point
 * that cannot be read, and a polygon inside a MultiGeometry whose ring does not repeat its first
 * corner. KML puts longitude before latitude, the reverse of the text typed into the farm form.
 */
const KML = `<kml xmlns="http://www.opengis.net/kml/2.2"><Document><Folder><name>Land-use zones</name>
<Placemark><name>Walked path</name><gx:Track xmlns:gx="urn:track">
<gx:coord>37.7 -6.8 0</gx:coord><gx:coord>37.702 -6.8 0</gx:coord></gx:Track></Placemark>
<Placemark><name>Broken</name><LineString><coordinates>37.7,-6.8</coordinates></LineString></Placemark>
<Placemark><name>Maize field</name><MultiGeometry><Polygon><outerBoundaryIs><LinearRing><coordinates>
37.7,-6.8 37.702,-6.8 37.702,-6.802 37.7,-6.802
</coordinates></LinearRing></outerBoundaryIs></Polygon></MultiGeometry></Placemark></Folder></Document></kml>`;

/**
 * Writes a minimal ZIP by hand: local header, name and data, then the central directory entry and
 * the end record. declaredSize goes into the directory entry alone, so a wrong value contradicts
 * the data without changing it. The default can use the string length because the KML is plain
 * ASCII, one byte per character.
 */
function kmz(declaredSize = KML.length): Buffer {
  const [name, data] = [Buffer.from('doc.kml'), deflateRawSync(KML)];
  // Every field is written as 32 bits, though some ZIP fields have 16. The values are small and
  // little-endian, so the upper half just puts zeros into the neighbouring field. Fields that are
  // not named stay zero.
  function header(length: number, fields: Record<number, number>): Buffer {
    const bytes = Buffer.alloc(length);
    for (const [at, value] of Object.entries(fields)) bytes.writeUInt32LE(value, Number(at));
    return bytes;
  }
  const local = Buffer.concat([header(30, { 0: 0x04_03_4b_50, 26: name.length }), name, data]);
  // The compression method, 8 for deflate, and both sizes are given here and not in the local
  // header, so a reader has to go by the central directory.
  const entry = header(46, { 0: 0x02_01_4b_50, 10: 8, 20: data.length, 24: declaredSize, 28: name.length });
  return Buffer.concat([local, entry, name, header(22, { 0: 0x06_05_4b_50, 10: 1, 16: local.length })]);
}

async function upload(page: Page, buffer: Buffer) {
  // The wait is set up before the click that opens the chooser and awaited after it, so the event
  // cannot slip by in between.
  const chooser = page.waitForEvent('filechooser');
  await press(page, 'Upload KMZ');
  await (await chooser).setFiles({ name: 'plan.kmz', mimeType: 'application/zip', buffer });
}

// Naming the company fixture makes Playwright set it up, even though its value is not used.
test('a boundary is typed or walked, and a walk ends with its form', async ({ page, context, company: _company }) => {
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: -6.803, longitude: 37.699, accuracy: 5 });
  await page.goto('/contract-farming/?action=fm-add-farm');
  await page.getByLabel('Farm name').fill('Kuu');
  await page.getByLabel('Boundary coordinates').fill('-6.8, 37.7; -6.8, 37.702; -6.802, 37.702; -6.802, 37.7');
  // 49,178 sq m divided by about 4,046.86 sq m per acre gives 12.152, which also fills in the
  // total size. The map in the next test gives 48,899 m² for the same four corners, so the two
  // expected figures are not interchangeable.
  await expect(page.getByText('4 points · 49,178 sq m · 12.152 acres')).toBeVisible();
  await expect(page.getByLabel('Total size')).toHaveValue('12.152');
  await press(page, 'Walk the edge');
  await expect(page.getByText('Added point 5 (+/- 5 m) while tracking.')).toBeVisible();
  await press(topDialog(page), 'Save');

  await press(page, 'Add Plot');
  await context.setGeolocation({ latitude: -6.804, longitude: 37.698, accuracy: 5 });
  // The position moves while the plot form is open. A walk still running from the saved farm form
  // would add a point here, so the count must stay at 0.
  await expect(page.getByText('0 points')).toBeVisible();
});

test('a survey is imported, measured, exported and shown in 3D', async ({ page, company: { context } }) => {
  test.slow();
  storeFarmCopy(context, { farms: [{ id: 'farm-1', name: 'Shamba Kuu' }] });
  await page.goto('/contract-farming/?tab=farm-map');
  // Declares 100 bytes for a document that unpacks to more, which has to be refused as damaged.
  await upload(page, kmz(100));
  await expect(topDialog(page)).toContainText('This KMZ is damaged.');
  await page.keyboard.press('Escape');

  await upload(page, kmz());
  await expect(topDialog(page)).toContainText('1 shape in this file could not be read');
  await topDialog(page).getByRole('checkbox', { name: 'Farm boundary' }).check();
  await press(topDialog(page), 'Save');
  // The track and the polygon are the two features. The line with one point is the shape reported
  // as unreadable and is not counted.
  await expect(toastOf(page)).toContainText('Farm map saved: 2 features + boundary · 1 plot, 0 sub-plots.');
  for (const text of ['48,899 m²', '886 m', 'UTM 37 S', '356,452 E, 9,248,057 N'])
    await expect(page.getByText(text)).toBeVisible();
  expect(await downloadedText(page, () => screenAction(page, 'Export KML'))).toContain('"area_acres"><value>12.08<');

  await page.getByRole('region', { name: 'Farm map' }).click();
  await press(page, 'Open 360°');
  await expect(topDialog(page).getByRole('tab')).toContainText(['Overview', 'Activity', 'Money', 'Inside', 'Map']);
  await page.keyboard.press('Escape');

  await page.route('**/globe/engine.js', (route) => route.abort());
  await press(page, '3D');
  await expect(page.getByText('3D could not load')).toBeVisible();
  await expect(page.getByRole('img', { name: 'Farm map' })).toBeVisible();
  await press(page, '◀ 2D map');
  // The stand-in for the 3D service has ground only under the farms that the server knows.
  await expect.poll(() => farmBlobOf(context).farms[0]?.gpsLat).toBeTruthy();
  // The route handler is the promise's own resolve function, so the first request for the ground
  // is handed to the test and stays pending. That gives a definite moment to check that the flat
  // map is still shown before the request is let go.
  const ground = Promise.withResolvers<Route>();
  await page.route(/ground\.gltf/, ground.resolve);
  await press(page, '3D');
  const held = await ground.promise;
  await expect(page.getByRole('img', { name: 'Farm map' })).toBeVisible();
  await held.continue();
  await expect(page.getByRole('button', { name: 'Reset view' })).toBeVisible({ timeout: 60_000 });
  await expect(page.getByRole('img', { name: 'Farm map' })).toBeHidden();
});
