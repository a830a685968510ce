import { openPhone } from './openPhone.ts';
import { slowDown } from './slowDown.ts';

/**
 * Opens the page that taps and key presses are compared with: only a toggle button and a search field, in a
 * separate browser, as slow as the measured phone.
 */
export async function openPlainPage() {
  const { browser, page } = await openPhone();
  await page.setContent(
    `<!doctype html><meta name="viewport" content="width=device-width">
    <style>body { height: 100vh; margin: 0 }</style>
    <button style="padding: 1rem" aria-pressed="false">Plain</button> <input type="search">
    <script>
      const button = document.querySelector('button');
      button.onclick = () => button.setAttribute('aria-pressed', button.ariaPressed !== 'true');
    </script>`,
  );
  await slowDown(page);
  return {
    page,
    button: page.getByRole('button'),
    search: page.getByRole('searchbox'),
    close: () => browser.close(),
  } as const;
}
