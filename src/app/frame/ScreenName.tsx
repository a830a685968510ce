import { type RefObject, useEffect } from 'react';
import { useLocation } from 'react-router';
import { translate } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { screenName, tabTitle } from './tabTitle.ts';

/** Names the browser's tab after the screen, and tells screen readers when another screen has opened. */
export function ScreenName({ content }: { readonly content: RefObject<HTMLElement | null> }) {
  const { language } = useTexts();
  const { pathname } = useLocation();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the title is in the active language
  useEffect(() => {
    const page = content.current;
    if (!page) return undefined;
    // The heading is mostly the name of a project or object, and only appears once that has loaded.
    const nameTab = () => {
      document.title = tabTitle(pathname, page.querySelector('h1')?.textContent ?? '');
    };
    nameTab();
    const observer = new MutationObserver(nameTab);
    observer.observe(page, { subtree: true, childList: true, characterData: true });
    return () => {
      observer.disconnect();
      document.title = translate('brand');
    };
  }, [content, pathname, language]);
  return (
    <p className="read-out" aria-live="polite">
      {/* A new element for each path, so that a title that two screens share is read out again. */}
      <span key={pathname}>{screenName(pathname)}</span>
    </p>
  );
}
