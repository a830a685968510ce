import { type RefObject, useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { useTexts } from '../../translations/useTexts.ts';
import { screenName, tabTitle } from './tabTitle.ts';

/** Names the browser's tab after the screen, and tells screen readers when another screen has opened. */
export function ScreenName({ content }: { readonly content: RefObject<HTMLElement | null> }) {
  useTexts();
  const { pathname } = useLocation();
  const heading = useHeading(content);
  return (
    <>
      <title>{tabTitle(pathname, heading)}</title>
      <p className="read-out" aria-live="polite">
        {/* A new element for each path, so that a title that two screens share is read out again. */}
        <span key={pathname}>{screenName(pathname)}</span>
      </p>
    </>
  );
}

/** Returns the text of the page's heading, which mostly is the name of a project or object. Empty while it loads. */
function useHeading(content: RefObject<HTMLElement | null>): string {
  const [heading, setHeading] = useState('');
  useEffect(() => {
    const page = content.current;
    if (!page) return undefined;
    const read = () => setHeading(page.querySelector('h1')?.textContent ?? '');
    read();
    const observer = new MutationObserver(read);
    observer.observe(page, { subtree: true, childList: true, characterData: true });
    return () => observer.disconnect();
  }, [content]);
  return heading;
}
