import { buildWithPage } from '../../dev/buildWithPage.ts';
import { startServer } from '../../server/startServer.ts';
import { openPhone } from '../tick/openPhone.ts';
import { addLargeNetwork } from './addLargeNetwork.ts';

const slowdown = 6;

/** A phone without a network that holds a whole town, and is six times slower than this machine. */
export async function openTown() {
  const { folder: dist, remove } = await buildWithPage('bench/views/index.html');
  const server = await startServer({ dist });
  const projectId = addLargeNetwork(server.store);
  const { browser, context, page } = await openPhone(server.address);
  // What the compiler wraps around named functions, and the page doesn't have.
  await page.addInitScript('globalThis.__name = (named) => named');
  await page.goto('/home');
  await page.getByText(/^Offline (teilweise )?vorbereitet/).waitFor({ timeout: 180_000 });
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  await page.goto('/bench/views/index.html');
  await page.waitForFunction(() => 'takeAlong' in window);
  await page.evaluate((id) => window.takeAlong(id), projectId);
  await context.setOffline(true);
  await page.goto(`/projects/${projectId}`);
  const session = await context.newCDPSession(page);
  const setSlow = (isSlow: boolean) =>
    session.send('Emulation.setCPUThrottlingRate', { rate: isSlow ? slowdown : 1 });
  await setSlow(true);
  const close = async () => {
    await browser.close();
    await server.close();
    remove();
  };
  return { page, session, setSlow, close };
}
