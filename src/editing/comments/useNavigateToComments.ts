import { useLocation, useNavigate, useSearchParams } from 'react-router';
import { z } from 'zod';
import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { type SectionPlace, useSectionLinks } from '../useSectionLinks.ts';
import type { CommentScope } from './useCommentDraft.ts';

/** Goes to an object's comments to write about one thing there. */
export function useNavigateToComments(
  kind: WorkObjectKind,
  place: SectionPlace,
): (scope?: CommentScope) => void {
  const navigate = useNavigate();
  const linkTo = useSectionLinks<'comments'>(kind, place);
  return (scope) => void navigate(linkTo('comments', scope && { scope: scope.value }), { state: scope });
}

/** What the page of comments was opened to write about. The address names it; its label comes along where no list has it. */
export function useAskedScope(scopes: readonly CommentScope[]): CommentScope | undefined {
  const [parameters] = useSearchParams();
  const { state } = useLocation();
  const asked = parameters.get('scope');
  if (!asked) return undefined;
  const brought = BroughtScope.safeParse(state).data;
  return scopes.find(({ value }) => value === asked) ?? (brought?.value === asked ? brought : undefined);
}

const BroughtScope = z.object({ value: z.string(), label: z.string() });
