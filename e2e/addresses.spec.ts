import { expect, test } from './road.ts';

test('every address opens the application, but a missing module is an error', async ({ page }) => {
  const opened = await page.goto('/projects/1/work.title');
  expect(opened?.status()).toBe(200);
  await expect(page.locator('#root')).toBeAttached();
  const missing = await page.request.get('/assets/gone.js');
  expect(missing.status()).toBe(404);
});
