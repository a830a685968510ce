/*
 * Prepares a town for benchmarks: what needs the network comes first, at full speed, and only then
 * is the phone cut off and slowed down. The caller gets the page with the project open and has to
 * call `close` in the end.
 */
import { buildWithPage } from '../../dev/buildWithPage.ts';
import { startServer } from '../../server/startServer.ts';
import { openPhone } from '../phone/openPhone.ts';
import { slowDown } from '../phone/slowDown.ts';
import { addLargeNetwork } from './addLargeNetwork.ts';

/** Opens a phone without a network that has a whole town stored, with a CPU slowed down six times. */
export async function openTown() {
  const { folder: dist, remove } = await buildWithPage('bench/views/index.html');
  const server = await startServer({ dist });
  const projectId = addLargeNetwork(server.store);
  const { browser, context, page } = await openPhone(server.address);
  await page.goto('/home');
  await page.getByText(/^Offline (teilweise )?vorbereitet/).waitFor({ timeout: 180_000 });
  // Once the phone is offline, `goto` depends on the service worker to load a page, so it has to
  // be in control before that.
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  await page.goto('/bench/views/index.html');
  await page.waitForFunction(() => 'takeAlong' in window);
  await page.evaluate((id) => window.takeAlong(id), projectId);
  await context.setOffline(true);
  await page.goto(`/projects/${projectId}`);
  await slowDown(page);
  const close = async () => {
    await browser.close();
    await server.close();
    remove();
  };
  return { page, close };
}
