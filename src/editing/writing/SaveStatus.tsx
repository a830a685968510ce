import { ApiError } from '../../core/api/ApiError.ts';
import { focusParentOnUnmount } from '../../core/ui/focusParentOnUnmount.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { canRepeat } from './canRepeat.ts';

interface Props<Variables> {
  /**
   * A retry only passes the variables to `mutate`, without the callbacks of the first call. If a success needs
   * callbacks, `mutate` itself must add them.
   */
  readonly mutation: {
    readonly status: 'idle' | 'pending' | 'success' | 'error';
    readonly error: unknown;
    readonly variables: Variables | undefined;
    readonly mutate: (variables: Variables) => void;
  };
}

/** Shows the state of a write, and offers a retry if that can help. */
export function SaveStatus<Variables>({ mutation }: Props<Variables>) {
  const { t } = useTexts();
  const { status, error, variables, mutate } = mutation;
  function tellFailure() {
    const { status: failure, code } = error instanceof ApiError ? error : {};
    if (code === 'NOT_CONFIRMED') return t('errors.NOT_CONFIRMED');
    return t(failure === 0 ? 'stage322.offline' : 'stage322.saveError');
  }
  return (
    <div aria-live="polite" className="stack">
      {status === 'pending' && t('stage322.saving')}
      {status === 'success' && t('stage322.saved')}
      {status === 'error' && (
        <>
          <p className="work-warning">{tellFailure()}</p>
          {canRepeat(error) && variables !== undefined && (
            <button ref={focusParentOnUnmount} type="button" onClick={() => mutate(variables)}>
              {t('stage322.retry')}
            </button>
          )}
        </>
      )}
    </div>
  );
}
