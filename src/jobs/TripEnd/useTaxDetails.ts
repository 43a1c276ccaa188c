/*
 * Loads the tax lines of a job and reshapes them for the fare breakdown.
 */
import { useCallback } from 'react'
import type { Id } from '#/base/ids'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { TaxLine } from '#/net/clients/jobRows'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

type AskTaxes = (
  params: { _path: Id },
  onAnswer: (reply: { tax?: TaxLine[] } | undefined) => void,
  onError: () => void,
) => void

type Taxes = FareBreakdown['taxDetailsList']

/** The single taxes of a job, in the editions that list them. */
export function useTaxDetails(jobId: Id, askTaxes: AskTaxes): Taxes {
  // Memoised, so it changes only with the job or askTaxes. An askTaxes made anew on each render
  // would make a new load each time.
  const load = useCallback<Load<Taxes>>(
    (onSuccess, onError) => {
      // A missing or empty list becomes undefined, so the caller has one case for no taxes.
      const keep = (taxes: TaxLine[] = []) =>
        onSuccess(
          taxes.length > 0
            ? taxes.map(({ title, tax_amount }) => ({ name: title, value: tax_amount }))
            : undefined,
        )
      askTaxes({ _path: jobId }, reply => keep(reply?.tax), onError)
    },
    [jobId, askTaxes],
  )
  // Other editions pass undefined, so the hook still runs but load is not handed over.
  return useLoaded(EditionConfig.showTaxDetailsInFareBreakdown ? load : undefined).data
}
