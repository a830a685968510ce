import { useLocation, useNavigate, useSearchParams } from 'react-router';
import { z } from 'zod';
import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { type SectionPlace, useSectionLinks } from '../useSectionLinks.ts';
import type { CommentScope } from './useCommentDraft.ts';

/** Returns a function that opens the comments of an object, with one of its parts preselected. */
export function useNavigateToComments(
  kind: WorkObjectKind,
  place: SectionPlace,
): (scope?: CommentScope) => void {
  const navigate = useNavigate();
  const linkTo = useSectionLinks<'comments'>(kind, place);
  return (scope) => void navigate(linkTo('comments', scope && { scope: scope.value }), { state: scope });
}

/**
 * Returns the part for which the page of comments was opened. The address contains its value. The label is passed
 * on with the navigation, since `scopes` may not contain the part.
 */
export function useAskedScope(scopes: readonly CommentScope[]): CommentScope | undefined {
  const [parameters] = useSearchParams();
  const { state } = useLocation();
  const asked = parameters.get('scope');
  if (!asked) return undefined;
  const brought = BroughtScope.safeParse(state).data;
  return scopes.find(({ value }) => value === asked) ?? (brought?.value === asked ? brought : undefined);
}

const BroughtScope = z.object({ value: z.string(), label: z.string() });
