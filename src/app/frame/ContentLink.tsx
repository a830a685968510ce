import type { RefObject } from 'react';
import { useTexts } from '../../translations/useTexts.ts';

/** Link that skips the navigation. It is the first element that the Tab key reaches, and is visible only then. */
export function ContentLink({ content }: { readonly content: RefObject<HTMLElement | null> }) {
  const { t } = useTexts();
  return (
    // biome-ignore lint/a11y/useValidAnchor: leads to the content, but must not change the address
    <a
      className="button content-link"
      href="#content"
      onClick={(event) => {
        // Keeps "#content" out of the address, which identifies the screen.
        event.preventDefault();
        if (content.current) focusOnce(content.current);
      }}
    >
      {t('frame.toContent')}
    </a>
  );
}

/**
 * Makes the element focusable only until it loses the focus, so that later clicks on its empty space don't focus
 * it.
 */
function focusOnce(element: HTMLElement): void {
  element.tabIndex = -1;
  element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true });
  element.focus();
}
