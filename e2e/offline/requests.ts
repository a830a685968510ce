import type { Page, Route } from '@playwright/test';
import type { Crew } from './createCrew.ts';

/** Holds back the next request to this path until the test decides how to answer it. */
export async function catchRequest(
  { context }: Crew,
  path: string,
): Promise<{ readonly caught: Promise<Route> }> {
  let take: (route: Route) => void = () => {};
  const caught = new Promise<Route>((resolve) => {
    take = resolve;
  });
  await context.route(
    ({ pathname }) => pathname.endsWith(path),
    (route) => take(route),
    { times: 1 },
  );
  return { caught };
}

/** Returns a list to which the path of each further API request of the tab is added. */
export function listRequests(tab: Page): string[] {
  const paths: string[] = [];
  tab.on('request', (request) => {
    const { pathname } = new URL(request.url());
    if (pathname.startsWith('/api/')) paths.push(pathname);
  });
  return paths;
}
