import { onScopeDispose } from 'vue'
import { releaseFile } from '@/platform/media'

/**
 * For a component that picks or makes files: the returned function keeps the file of a path for as long as
 * the component lives.
 */
export function useFiles() {
  const paths = new Set<string>()
  let gone = false
  onScopeDispose(() => {
    gone = true
    paths.forEach(releaseFile)
  })
  return (path: string): string => {
    if (gone) releaseFile(path)
    else paths.add(path)
    return path
  }
}
