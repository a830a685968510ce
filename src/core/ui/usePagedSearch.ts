import { useState } from 'react';

/** Page and search text of a choice that the server searches. A new search starts on page 1. */
export function usePagedSearch(label: string) {
  const [asked, setAsked] = useState({ search: '', page: 1 });
  const { search, page } = asked;
  return {
    /** For the path of the list. */
    asked,
    /** Props for the `PagedSelect`. */
    controls: {
      page,
      onPage: (next: number) => setAsked({ search, page: next }),
      search: { label, value: search, onChange: (text: string) => setAsked({ search: text, page: 1 }) },
    },
  };
}
