import { useEffect, useState } from 'react'

/** The tooltip that says what a step's photo must show. With `opensByItself` it opens once the screen has slid in. */
export function usePhotoHint(opensByItself: boolean | undefined, delay = 300) {
  const [visible, setVisible] = useState(false)
  useEffect(() => {
    if (!opensByItself) return
    const timer = setTimeout(() => setVisible(true), delay)
    return () => clearTimeout(timer)
  }, [opensByItself, delay])
  return {
    tooltip: { visible, isBelow: true, onClose: () => setVisible(false) },
    open: () => setVisible(true),
  }
}
