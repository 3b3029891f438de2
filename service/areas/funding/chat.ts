import { onRoom } from '../chat/chatServer'
import { findStar } from '../star/stars'
import { findStation } from '../station/stations'
import { funding } from './projects'

/** The chat about a project takes place in the room of its star. */
onRoom((id) => {
  const project = funding.projects.find((row) => row.id === id)
  const station = project && findStation(project.sid)
  return findStar(station?.starid)
})
