import { type UseMutationResult, useMutation, useQueryClient } from '@tanstack/react-query';

/** A change of one of the company's accounts; after it, whatever lists them is asked for anew. */
export function useAccountChange<Input>(
  send: (input: Input) => Promise<unknown>,
  onDone: () => void = () => undefined,
): UseMutationResult<unknown, Error, Input> {
  const cache = useQueryClient();
  return useMutation({
    mutationFn: send,
    onSuccess() {
      onDone();
      void cache.invalidateQueries({ queryKey: ['company-employees'] });
      void cache.invalidateQueries({ queryKey: ['users'] });
    },
  });
}
