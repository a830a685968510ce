import { openPhone } from './openPhone.ts';
import { slowDown } from './slowDown.ts';

/**
 * The least that a tap or a key costs: a page with nothing but a button that stays pressed and a search, in a browser of its
 * own, as slow as the phone that takes turns with it.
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
