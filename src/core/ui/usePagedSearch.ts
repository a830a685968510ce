import { useState } from 'react';

/** Page and search of a choice that the server searches; another search begins on the first page. */
export function usePagedSearch(label: string) {
  const [asked, setAsked] = useState({ search: '', page: 1 });
  const { search, page } = asked;
  return {
    /** For the address of the list. */
    asked,
    /** For the `PagedSelect`. */
    controls: {
      page,
      onPage: (next: number) => setAsked({ search, page: next }),
      search: { label, value: search, onChange: (text: string) => setAsked({ search: text, page: 1 }) },
    },
  };
}
