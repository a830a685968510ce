import type { RefObject } from 'react';
import { useTexts } from '../../translations/useTexts.ts';

/** The first stop of the keyboard: leads past the navigation, and shows only there. */
export function ContentLink({ content }: { readonly content: RefObject<HTMLElement | null> }) {
  const { t } = useTexts();
  return (
    // biome-ignore lint/a11y/useValidAnchor: it leads to a place, only without a trace in the address
    <a
      className="button content-link"
      href="#content"
      onClick={(event) => {
        // The address stays: it says which screen this is.
        event.preventDefault();
        if (content.current) focusOnce(content.current);
      }}
    >
      {t('frame.toContent')}
    </a>
  );
}

/** No press on its free space shall ever take the focus there. */
function focusOnce(element: HTMLElement): void {
  element.tabIndex = -1;
  element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true });
  element.focus();
}
